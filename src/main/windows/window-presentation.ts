import { isSelfCheckRun } from "../program/self-check-run";

/** In its check of itself the packaged program opens windows but never shows them. */
export function shouldPresentWindows(): boolean {
  return !isSelfCheckRun();
}
