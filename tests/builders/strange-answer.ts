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

/** A single answer that the service itself would never give. */
export function strangeAnswer(dice: Dice): Fault {
  const status = dice(STATUSES);
  const gateway = {
    status,
    headers: { "content-type": dice(CONTENT_TYPES), ...(status === 302 && { location: "/sign-in" }) },
    ...(status !== 204 && { body: dice(BODIES) }),
  };
  const faults = [
    { gateway },
    { gateway },
    { losesReply: true },
    { hangsInBody: true },
    { neverReplies: true },
  ];
  return { ...dice(faults), times: 1 };
}
