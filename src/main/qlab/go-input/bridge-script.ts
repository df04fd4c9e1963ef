import { isPlainPath } from "../private-file";
import { COMMAND_ID_HEADER, LAUNCH_TOKEN_HEADER, QLAB_LOCAL_BRIDGE_PORT } from "./bridge-protocol";
import { launchTokenFileName } from "./launch-token-file";

const MAX_SCRIPT_LENGTH = 262_144;
const MAX_MESSAGE_LENGTH = 16_384;

/**
 * The AppleScript that a caption's Script cue runs at a GO. It ignores all errors, because nothing may stop the cues
 * in QLab. `tokenFilePath` is only set if the operator has chosen the folder of the launch token.
 */
export function bridgeScriptSource(message: string, tokenFilePath?: string): string {
  if (tokenFilePath !== undefined) validateQlabBridgeTokenFilePath(tokenFilePath);
  const tokenFile =
    tokenFilePath === undefined
      ? `(system attribute "TMPDIR") & "lanternquill-qlab-bridge-" & lnqUserId & ".token"`
      : appleScriptString(tokenFilePath);
  // The token is passed to curl through a pipe, because every user can read the command line of a process.
  const post = [
    `"/usr/bin/sed 's/^/${LAUNCH_TOKEN_HEADER}:/' "`,
    "quoted form of lnqTokenFile",
    `" 2>/dev/null | /usr/bin/curl -fsS --max-time 1 -X POST -H @- -H "`,
    `quoted form of ("${COMMAND_ID_HEADER}:" & lnqCommandId)`,
    `" --data-binary "`,
    "quoted form of lnqPayload",
    `" http://127.0.0.1:${QLAB_LOCAL_BRIDGE_PORT}/commands >/dev/null 2>&1"`,
  ].join(" & ");
  return [
    "try",
    `  set lnqPayload to ${appleScriptString(message)}`,
    `  set lnqUserId to do shell script "/usr/bin/id -u"`,
    `  set lnqTokenFile to ${tokenFile}`,
    `  set lnqCommandId to do shell script "/usr/bin/uuidgen"`,
    `  do shell script ${post}`,
    "end try",
  ].join("\n");
}

/**
 * Returns the message of a script that was read from QLab. Null unless the rest of the script is exactly as the
 * program writes it.
 */
export function readQlabBridgeScriptPayload(
  source: string,
  tokenFilePath?: string,
): Readonly<Record<string, unknown>> | null {
  const expected = trimmedLines(bridgeScriptSource("", tokenFilePath));
  if (source.length > MAX_SCRIPT_LENGTH) return null;
  const lines = trimmedLines(source);
  const literal = /^set lnqPayload to ("(?:[^"\\]|\\.)*")$/.exec(lines[1] ?? "")?.[1];
  const isOwnScript =
    lines.length === expected.length && lines.every((line, index) => index === 1 || line === expected[index]);
  if (!literal || !isOwnScript) return null;
  try {
    const message: string = JSON.parse(literal);
    if (message.length > MAX_MESSAGE_LENGTH || appleScriptString(message) !== literal) return null;
    const payload: unknown = JSON.parse(message);
    const isRecord = typeof payload === "object" && payload !== null && !Array.isArray(payload);
    return isRecord ? (payload as Readonly<Record<string, unknown>>) : null;
  } catch {
    return null;
  }
}

export function appleScriptString(text: string): string {
  const escaped = text.replace(/["\\]/g, "\\$&").replace(/\r\n|\r|\n/g, "\\n");
  return `"${escaped}"`;
}

/** Throws unless the path is a valid location for this user's launch token. */
export function validateQlabBridgeTokenFilePath(tokenFilePath: string): void {
  const isTokenFile =
    isPlainPath(tokenFilePath) &&
    process.getuid !== undefined &&
    tokenFilePath.split("/").at(-1) === launchTokenFileName();
  if (!isTokenFile) throw new Error("Invalid local QLab bridge token-file locator.");
}

function trimmedLines(source: string): readonly string[] {
  return source
    .trim()
    .split(/\r\n|\r|\n/)
    .map((line) => line.trim());
}
