import { randomUUID } from "node:crypto";
import { page } from "../../tools/practice-cloud/endpoint";
import type { Fault } from "../../tools/practice-cloud/faults";
import type { Dice } from "./dice";

const STATUSES = [
  200, 204, 302, 400, 401, 403, 404, 408, 409, 410, 418, 429, 500, 502, 503, 504, 511,
] as const;
const CONTENT_TYPES = ["text/html", "text/plain", "application/json", "text/event-stream"] as const;
const BODIES = [
  page("Welcome", "<p>Sign in to the guest network.</p>").body,
  "",
  "Bad gateway",
  "[]",
] as const;
const BROKEN_STREAM = {
  headers: { "content-type": "text/event-stream" },
  body: "event: error\ndata: Internal server error\n\n",
};
/** Fields that tie an answer to its request. */
const REFERENCES = [
  "generation",
  "deploymentGeneration",
  "contentRevision",
  "publishSequence",
  "leaseId",
  "commandId",
] as const;

/** A single answer that makes no sense. It says nothing about the lease, so the phones must not be lost by it. */
export function strangeAnswer(dice: Dice): Fault {
  const status = dice(STATUSES);
  const gateway = {
    status,
    headers: { "content-type": dice(CONTENT_TYPES), ...(status === 302 && { location: "/sign-in" }) },
    ...(status !== 204 && { body: dice(BODIES) }),
  };
  const reference = dice(REFERENCES);
  const faults: readonly Fault[] = [
    { gateway },
    { gateway },
    { gateway: BROKEN_STREAM },
    { json: (own: object) => withOther(reference, own) },
    { dropsHeaders: true },
    { losesReply: true },
    { hangsInBody: true },
    { neverReplies: true },
  ];
  return { ...dice(faults), times: 1 };
}

/** The answer to another request, for example to the previous step. */
function withOther(reference: string, answer: object): unknown {
  const otherOf = (value: unknown) => (typeof value === "number" ? value + 1 : randomUUID());
  return JSON.parse(JSON.stringify(answer), (key, value) => (key === reference ? otherOf(value) : value));
}
