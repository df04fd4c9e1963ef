/*
 * Checks that a script written for a Script cue can be read back to the same payload, and that a
 * script with any of the listed differences is turned down. The cases start from one valid source
 * and mostly change a single place.
 */
import { expect, test } from "vitest";
import { bridgeScriptSource, readQlabBridgeScriptPayload } from "./bridge-script";
import { launchTokenFileName } from "./launch-token-file";

/**
 * The quotes and the backslash are escaped twice, once by JSON and once for AppleScript.
 */
const payload = { lineId: 'a "quoted" \\ line', cueNumber: "7" };
const message = JSON.stringify(payload);
const ownFile = `/Users/doz/Public/Link/${launchTokenFileName()}`;
const source = bridgeScriptSource(message);

test("reads its own script back, whatever line ends and indents QLab returns", () => {
  // Line breaks inside a message are escaped, so a script keeps its seven lines and can be
  // compared line by line.
  expect(source.split("\n")).toHaveLength(7);
  expect(readQlabBridgeScriptPayload(source)).toEqual(payload);
  expect(readQlabBridgeScriptPayload(`\r\n${source.replaceAll("\n", "\r\n\t")} `)).toEqual(payload);
  expect(readQlabBridgeScriptPayload(bridgeScriptSource(message, ownFile), ownFile)).toEqual(payload);
  expect(readQlabBridgeScriptPayload(bridgeScriptSource('{"a":\r\n1}'))).toEqual({ a: 1 });
});

/**
 * The message that is too long has 16,385 characters, one above the limit. The script with too
 * much text would be valid once trimmed, but its length is checked first.
 */
const strange: readonly { readonly name: string; readonly script: string }[] = [
  { name: "an address elsewhere", script: source.replace("127.0.0.1", "10.0.0.1") },
  { name: "another header", script: source.replace("launch-token:", "token:") },
  { name: "a line more", script: source.replace("\n", "\n\n") },
  {
    name: "a command behind the message",
    script: source.replace('"7\\"}"', '"7\\"}" & (do shell script "x")'),
  },
  { name: "the token in a chosen folder", script: bridgeScriptSource(message, ownFile) },
  { name: "a message written in another way", script: source.replace("quoted", "quot\\u0065d") },
  { name: "a list as message", script: bridgeScriptSource("[1]") },
  { name: "no JSON as message", script: bridgeScriptSource("lnq sync key 5") },
  { name: "a message that is too long", script: bridgeScriptSource(`{"a":"${"b".repeat(16_377)}"}`) },
  { name: "too much text", script: `${source}${" ".repeat(262_144)}` },
];

test.each(strange)("a script with $name is not accepted as our own", ({ script }) => {
  // `replace` returns the source unchanged if it finds nothing, and the case would then test
  // nothing.
  expect(script).not.toBe(source);
  expect(readQlabBridgeScriptPayload(script)).toBeNull();
});

test.each([
  `Public/${launchTokenFileName()}`,
  `/Public/\n/${launchTokenFileName()}`,
  `/${"a".repeat(4096)}/${launchTokenFileName()}`,
  "/Public/lanternquill-qlab-bridge-77777.token",
])("refuses the token file %j", (file) => {
  expect(() => bridgeScriptSource(message, file)).toThrow("Invalid local QLab bridge token-file locator.");
  // A bad path throws here too, although the script itself is valid.
  expect(() => readQlabBridgeScriptPayload(source, file)).toThrow("token-file locator");
});
