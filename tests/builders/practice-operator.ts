/*
 * Plays the operator's side of a show against the practice service. An action first changes the
 * local projection, then the resulting text is recorded, and only then is the action published
 * through the control session. The recorded texts are the reference against which a phone's
 * history is checked, so phones may lag behind or skip lines but may not go back. Projection state
 * is held here, and the session reads it through callbacks.
 */
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { DodazezevOperatorAction } from "../../src/common/contract/operator-action";
import { ConnectedControlClient } from "../../src/main/control/client/connected-control-client";
import { ConnectedControlSession } from "../../src/main/control/session/connected-control-session";
import type { ControlSessionOptions } from "../../src/main/control/session/session-options";
import { publishConnectedOperatorAction } from "../../src/main/show/actions/connected-control-actions";
import { applyLocalCueAction, resolveLocalOperatorAction } from "../../src/main/show/actions/cue-action";
import { createRecoveredLocalCueState } from "../../src/main/show/activation/start-state";
import type { ControlAdmission } from "../../src/main/show/services/control-session";
import { phoneText } from "../../tools/practice-cloud/audience-state";
import type { Phone } from "../../tools/practice-cloud/phone";
import type { PracticeCloud } from "../../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../../tools/practice-cloud/show-channel";
import { admissionTo, DEVICE_ID, firstShowOf } from "./practice-station";

/**
 * Texts that a phone can show without any line being projected; the comparison leaves them out.
 */
const WITHOUT_LINE = ["", "The show has not begun.", "Intermission"];
/**
 * Keeps only what follows the last line break, so "HAMLET\nWho is there?" becomes "Who is there?".
 */
const withoutName = (text: string) => text.split("\n").at(-1) ?? "";

/**
 * An operator who runs the first show of the practice service. The local projection changes immediately, and the phones
 * have to follow.
 */
export class PracticeOperator {
  readonly session: ConnectedControlSession;
  /** Every line that was projected, in the form that phones show. */
  readonly shown: string[] = [];
  #projection: ProjectionV1State = createRecoveredLocalCueState({
    activeCue: 0,
    cacheReady: true,
    language: "en",
    presetId: "stalls",
  });

  constructor(
    readonly cloud: PracticeCloud,
    options: Partial<ControlSessionOptions> = {},
  ) {
    this.session = new ConnectedControlSession({
      auth: { getValidIdToken: async () => cloud.account.issueIdToken() },
      client: new ConnectedControlClient({ apiBaseUrl: cloud.apiBaseUrl }),
      deviceId: DEVICE_ID,
      // A function and not a value, because the projection is replaced with each action and the
      // session needs the current one.
      getProjectionState: () => this.#projection,
      getLineId: (index) => this.#lineIdOf(index),
      onChanged: () => undefined,
      streamRetryDelayMs: () => 1000,
      // Tests may simulate the time.
      now: () => Date.now(),
      ...options,
    });
    // Records the opening text, so that a phone that opens before the first action also has
    // something to match.
    this.#look();
  }

  connect(change: Partial<ControlAdmission> = {}) {
    // The device id and the token are not taken from here, since the session received its own in
    // the constructor.
    const { jobId, packageId, sourceRevisionId, password, admissionId = "" } = admissionTo(this.cloud);
    const packageCreatedAt = "2026-01-01T00:00:00.000Z";
    return this.session.connect({ jobId, packageId, sourceRevisionId, packageCreatedAt }, password, {
      admissionId,
      replaceExisting: true,
      allowLegacyAdmission: true,
      resumeLocalLive: true,
      ...change,
    });
  }

  act(...actions: readonly DodazezevOperatorAction[]): void {
    for (const asked of actions) {
      // Resolved against the current projection, so in a call with several actions the second one
      // builds on the result of the first.
      const action = resolveLocalOperatorAction(this.#projection, asked);
      const { lines } = firstShowOf(this.cloud).newest;
      const isStart = action.type === "go_live";
      // Going live starts from a reactivated projection. This middle state is neither recorded nor
      // published.
      const before = isStart
        ? applyLocalCueAction(this.#projection, { type: "reactivate" }, lines.length)
        : this.#projection;
      this.#projection = applyLocalCueAction(before, action, lines.length);
      this.#look();
      // Published after the local change, so the session's callbacks already return the new state.
      // Without a projected index, -1 finds no line and the line id is null.
      publishConnectedOperatorAction({
        session: this.session,
        action,
        projectionState: this.#projection,
        lineId: this.#lineIdOf(this.#projection.localProjectionIndex ?? -1),
      });
    }
  }

  /** Connects another phone. */
  openPhone(target = 0): Phone {
    const [channel] = this.cloud.targets[target] ?? [];
    return (channel as ShowChannel).openPhone("en");
  }

  /**
   * Returns the first text on the phone that was never projected or is out of order. Ignores dark screens and speaker
   * names, since the setting for names may reach a phone later.
   */
  unexpectedTextOn({ shown }: Phone): string | undefined {
    // With A, B and C projected, a phone that showed A and C passes. One that showed A, C and B
    // fails, because the search for B starts at index 2.
    const lines = this.shown.map(withoutName);
    let last = 0;
    return shown
      .filter((text) => !WITHOUT_LINE.includes(text))
      .find((text) => {
        // The search starts at the last match and not after it, so a phone may show the same line
        // twice, for example with and without the speaker.
        last = lines.indexOf(withoutName(text), last);
        return last === -1;
      });
  }

  #lineIdOf(index: number): string | null {
    return firstShowOf(this.cloud).newest.lines[index]?.lineId ?? null;
  }

  #look(): void {
    const { showLive, blackoutActive, localProjectionIndex, ...options } = this.#projection;
    const text = phoneText(
      {
        index: localProjectionIndex ?? 0,
        lineId: null,
        isLive: showLive,
        broadcastId: null,
        isBlackedOut: blackoutActive,
        intermissionUntil: null,
        hidesCharacterNames: options.hideCharacterNames,
        showsPreviousLine: options.showPreviousLine,
      },
      firstShowOf(this.cloud).newest,
      { language: "en", now: Date.now() },
    );
    // An unchanged text is not recorded again, but one that returns after another text is, which
    // keeps the order usable for the comparison.
    if (text !== this.shown.at(-1)) this.shown.push(text);
  }
}
