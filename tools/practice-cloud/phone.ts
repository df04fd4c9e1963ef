import type { ShowDescription } from "../sample-show/make-show-package";
import { type AudienceState, phoneText } from "./audience-state";

/** A phone in the audience that follows the show. */
export class Phone {
  /** All texts that it has shown, in order. */
  readonly shown: string[] = [];

  constructor(
    readonly language: string,
    private readonly onText: (text: string) => void,
  ) {}

  show(state: AudienceState, content: ShowDescription, now: number): void {
    const text = phoneText(state, content, { language: this.language, now });
    if (text === this.shown.at(-1)) return;
    this.shown.push(text);
    this.onText(text);
  }
}
