/*
 * Checks both halves of the version negotiation. The station's side writes an offer into a URL and
 * reads the answer from the reply's headers, while the service's side selects a version from that
 * offer. The first test passes the written URL straight to the service's side, so that the two
 * must agree on parameter names and separators.
 */
import { expect, test } from "vitest";
import {
  CONTROL_PROTOCOL_CAPABILITIES,
  offerControlProtocol,
  readControlProtocolResponse,
  selectControlProtocol,
} from "./control-protocol";

/**
 * Has the same order as CONTROL_PROTOCOL_CAPABILITIES, because the URL and the selected list are
 * compared in order.
 */
const REQUIRED = "generation-ticket,content-revision-commands,in-place-content-update";

test("an offer replaces an earlier one and is accepted as version 2", () => {
  const url = new URL("https://api.example.com/lease?controlProtocol=1&scope=a%3Ab");
  offerControlProtocol(url, ["subtitle-approval-v1"]);
  // `set` replaces the old version in its place, so `scope` stays second and `capabilities` goes
  // to the end.
  expect(url.search).toBe(
    `?controlProtocol=2&scope=a%3Ab&capabilities=${`${REQUIRED},subtitle-approval-v1`.replaceAll(",", "%2C")}`,
  );
  // "other" was not offered and "subtitle-approval-v1" is not available, so both are missing from
  // the answer.
  expect(
    selectControlProtocol(Object.fromEntries(url.searchParams), ["other", ...CONTROL_PROTOCOL_CAPABILITIES]),
  ).toEqual({ controlProtocol: 2, capabilities: REQUIRED.split(",") });
});

test.each([
  { headers: {}, protocol: 1 },
  { headers: { "x-control-protocol": "1" }, protocol: 1 },
  {
    headers: {
      "x-control-protocol": "2",
      "x-control-capabilities": ` ${REQUIRED.replaceAll(",", " , ")}, extra`,
    },
    protocol: 2,
  },
])("reads $headers as version $protocol", ({ headers, protocol }) => {
  expect(readControlProtocolResponse(new Headers(Object.entries(headers))).controlProtocol).toBe(protocol);
});

// The first row names all capabilities but an unknown version. The second lacks one of the three.
test.each([
  { "x-control-protocol": "3", "x-control-capabilities": REQUIRED },
  { "x-control-protocol": "2", "x-control-capabilities": "generation-ticket,content-revision-commands" },
])("refuses the answer %o", (headers) => {
  expect(() => readControlProtocolResponse(new Headers(Object.entries(headers)))).toThrow(
    "Invalid control protocol admission response.",
  );
});

test.each([
  { minimumProtocol: 1, answer: { controlProtocol: 1, capabilities: [] } },
  { minimumProtocol: 2, answer: { code: "app_update_required", minimumControlProtocol: 2 } },
] as const)(
  "answers a program without a required capability, with minimum protocol $minimumProtocol",
  (row) => {
    // One of three capabilities isn't enough for version 2, so the policy's minimum decides
    // between version 1 and a demanded update.
    const offer = { controlProtocol: 2, capabilities: ["generation-ticket"] };
    const answer = selectControlProtocol(offer, CONTROL_PROTOCOL_CAPABILITIES, row);
    expect(answer).toEqual(row.answer);
  },
);
