export const PROJECTION_OPERATOR_INTERMISSION_DURATION_SECONDS = 1200;
export const PROJECTION_OPERATOR_INTERMISSION_EXTENSION_SECONDS = 300;

/** Times are in ms since 1970. If `until` is null, there is no intermission. */
export type ProjectionOperatorIntermissionChange = {
  readonly action: "start" | "extend" | "end";
  readonly until: number | null;
  readonly now: number;
};

export type ProjectionOperatorIntermissionPresentation = {
  /** Whether the intermission control is shown. */
  readonly visible: boolean;
  readonly active: boolean;
  readonly remainingSeconds: number;
  readonly countdown: string;
};

export function resolveProjectionOperatorIntermissionUntil({
  action,
  until,
  now,
}: ProjectionOperatorIntermissionChange): number | null {
  switch (action) {
    case "start":
      return now + PROJECTION_OPERATOR_INTERMISSION_DURATION_SECONDS * 1000;
    case "extend":
      // After the end of an intermission, it is extended from now, so that the audience gets the full five minutes.
      return Math.max(until ?? now, now) + PROJECTION_OPERATOR_INTERMISSION_EXTENSION_SECONDS * 1000;
    case "end":
      return null;
  }
}

export function presentProjectionOperatorIntermission({
  showLive,
  until,
  now,
}: {
  readonly showLive: boolean;
  readonly until: number | null;
  readonly now: number;
}): ProjectionOperatorIntermissionPresentation {
  const end = showLive && until !== null && Number.isSafeInteger(until) && until > now ? until : null;
  const remainingSeconds = end === null ? 0 : Math.floor((end - now) / 1000);
  const seconds = String(remainingSeconds % 60).padStart(2, "0");
  return {
    visible: showLive,
    active: end !== null,
    remainingSeconds,
    countdown: `${Math.floor(remainingSeconds / 60)}:${seconds}`,
  };
}
