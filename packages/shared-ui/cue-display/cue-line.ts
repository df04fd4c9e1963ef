export { isProjectionStageLine as isStageLine } from "@lanternquill/projection-core/captions/stage-direction";

/** A line as the audience's phones receive it. */
export type CueLine = {
  readonly id: string;
  readonly role: string | null;
  readonly type: string | null;
  /** Text by language tag. */
  readonly translations: Readonly<Record<string, string>>;
};

/** The previous line, which stays on the screen. */
export type LingeringLine = {
  readonly text: string;
  readonly sameRole: boolean;
  readonly prevRole: string | null;
};

/** Whether the line's text hasn't arrived yet. */
export function isPendingLine(line: Pick<CueLine, "id"> | null): boolean {
  return line?.id.trim().startsWith("pending-") ?? false;
}
