/*
 * Runs the lease request against a made-up reply and checks which replies become a lease. The
 * accepted leases are returned unchanged, one for each protocol version. Each refused reply fails
 * at a particular check, which the expected part of the error message identifies.
 */
import { expect, test } from "vitest";
import { issueDozOperatorLease } from "./issue-operator-lease";

/**
 * The credential has the minimum length of 64. The expiry is computed from the current time,
 * because a lease that has already expired is refused.
 */
const lease = {
  credential: "c".repeat(64),
  leaseId: "7e2f3c1a-90b4-4d5e-8f6a-1b2c3d4e5f60",
  generation: 1,
  expiresAt: new Date(Date.now() + 90_000).toISOString(),
  ttlSeconds: 90,
  heartbeatSeconds: 30,
  replacedExisting: false,
};
/**
 * The revision is 2^31 - 1, the highest value that a counter may have.
 */
const binding = { controlProtocol: 2, deploymentGeneration: 1, contentRevision: 2_147_483_647 };
const protocol2 = {
  "x-control-protocol": "2",
  "x-control-capabilities": "generation-ticket,content-revision-commands,in-place-content-update",
};

function issue(answer: object | string, init?: ResponseInit) {
  return issueDozOperatorLease({
    environment: { apiBaseUrl: "https://api.example.com/" },
    tenantId: "tenant",
    jobId: "job",
    bearerToken: "token",
    deviceId: "device",
    // Ignores the URL and the options, so these tests cover the handling of the reply and not the
    // request.
    fetch: async () => new Response(typeof answer === "string" ? answer : JSON.stringify(answer), init),
  });
}

test.each([
  { name: "of the first protocol", given: lease, headers: {} },
  { name: "of the second", given: { ...lease, ...binding }, headers: protocol2 },
])("accepts a lease $name", async ({ given, headers }) => {
  expect(await issue({ scope: "tenant:job", lease: given }, { headers })).toEqual(given);
});

// The incomplete binding has version 2 without its two counters, so it fits neither version. The
// complete binding passes that check but fails the next one, since a reply without protocol
// headers counts as version 1. The last reply is one byte over the limit of 65,536.
test.each<{ name: string; answer: object | string; init?: ResponseInit; message: string }>([
  { name: "a refusal", answer: {}, init: { status: 403 }, message: "bootstrap failed (403)" },
  { name: "another show", answer: { scope: "tenant:other", lease }, message: "response was invalid" },
  {
    name: "an expired lease",
    answer: { scope: "tenant:job", lease: { ...lease, expiresAt: "2020-01-01T00:00:00Z" } },
    message: "response was invalid",
  },
  {
    name: "an incomplete binding",
    answer: { scope: "tenant:job", lease: { ...lease, controlProtocol: 2 } },
    message: "response was invalid",
  },
  {
    name: "a binding that does not fit the reply's headers",
    answer: { scope: "tenant:job", lease: { ...lease, ...binding } },
    message: "protocol response was invalid",
  },
  { name: "too long a reply", answer: " ".repeat(65_537), message: "too large" },
])("refuses $name", async ({ answer, init, message }) => {
  await expect(issue(answer, init)).rejects.toThrow(message);
});
