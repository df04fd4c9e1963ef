import { isSelfCheckRun } from "../program/self-check-run";

/** During its self-check, a packaged program opens windows without showing them. */
export function shouldPresentWindows(): boolean {
  return !isSelfCheckRun();
}
