/*
 * Brings a program to the point where QLab can move its live show, by clicking through the console
 * as an operator would. The order matters: sign in, sync the show, open the console, wait for the
 * phones, send the captions to QLab, open the outputs and go live. Only then are the token and the
 * captions' messages read, from which `go` makes its requests. The caller owns the result and must
 * close it.
 */
import { randomUUID } from "node:crypto";
import { readFileSync } from "node:fs";
import { COMMAND_ID_HEADER, LAUNCH_TOKEN_HEADER } from "../../src/main/qlab/go-input/bridge-protocol";
import { readQlabBridgeScriptPayload } from "../../src/main/qlab/go-input/bridge-script";
import { qlabBridgeLaunchTokenFilePath } from "../../src/main/qlab/go-input/launch-token-file";
import { ProgramWithCloud } from "../../tests/windows/program-with-cloud";
import { computerWithQlab, sendAllCaptions } from "../../tests/windows/running-beside-qlab";
import { eventually } from "../../tests/windows/running-program";
import { openOutputs } from "../../tests/windows/running-sample-show";
import type { Phone } from "../practice-cloud/phone";
import { sampleShow } from "../sample-show/sample-show";

/** Program in a live show on three outputs, connected to the cloud, the phones and QLab. */
export interface ConnectedTheatre {
  readonly running: ProgramWithCloud;
  /** Time from the click on the sign-in button until the account's shows are listed. */
  readonly signInMs: number;
  readonly phone: Phone;
  /** Indexes of the spoken lines. In QLab, stage directions have no cue that moves the show. */
  readonly spoken: readonly number[];
  /** Posts the GO of a caption like its Script cue, but without starting a shell, which takes long. */
  readonly go: (cue: number) => Promise<void>;
  readonly close: () => Promise<void>;
}

export async function openConnectedTheatre(show = sampleShow()): Promise<ConnectedTheatre> {
  const computer = await computerWithQlab(show);
  let program: ProgramWithCloud | null = null;
  // Works at any stage of the opening: before the program has started, only the computer is
  // closed. Otherwise the program goes first, as it runs beside that computer's QLab.
  const close = async () => {
    await program?.remove();
    await computer.close();
  };
  try {
    const running = await ProgramWithCloud.start({ shows: [show], targetCount: 1 }, computer.launch);
    // Stored at once, so that close() can remove the program if a later step fails.
    program = running;
    const { controller, cloud } = running;
    const click = (name: RegExp) => controller.getByRole("button", { name }).first().click();
    // The phone joins the first target before the sign-in, so it is there when the wait for
    // connected phones begins.
    const phone = cloud.targets[0]?.[0]?.openPhone("en");
    if (!phone) throw new Error("The service has no place for phones.");
    const startedAt = performance.now();
    await running.signIn();
    // The button belongs to a listed show, so its appearance ends the measured time.
    await controller.getByRole("button", { name: /^Sync to this/ }).waitFor();
    const signInMs = performance.now() - startedAt;

    await click(/^Sync to this/);
    await click(/^Open Live Console/);
    await running.enterPassword();
    await running.untilPhonesAre("connected");
    await sendAllCaptions(controller);
    await openOutputs(controller);
    await click(/^Go Live/);
    await controller.getByRole("button", { name: "End Show" }).waitFor();
    // "End Show" only tells that the show is live. A GO posted before QLab's input is armed might
    // not move it, so the theatre isn't handed over until a snapshot reports it as armed.
    await eventually("a GO that may move the show", () =>
      controller.evaluate(async () => {
        const snapshot = await globalThis.lanternquillDodazezev?.qlab.getSnapshot();
        return snapshot?.input.armed ? true : null;
      }),
    );

    const tokenFile = qlabBridgeLaunchTokenFilePath({ tokenDir: computer.temporaryFolder });
    const token = readFileSync(tokenFile, "utf8");
    // `go` picks a message by the line's index in the show, so the scripts must be in the order of
    // the show's lines, with stage directions counted too.
    const messages = computer.scripts().map((source) => readQlabBridgeScriptPayload(source, tokenFile));
    return {
      running,
      signInMs,
      phone,
      spoken: show.lines.flatMap(({ kind }, index) => (kind === "dialogue" ? [index] : [])),
      // Resolves when the bridge has answered, which says nothing about the outputs: whoever needs
      // the paint must wait for it separately. Each request has a new command ID, even if a cue is
      // repeated.
      go: async (cue) => {
        const { ok } = await fetch(`http://127.0.0.1:${computer.bridgePort}/commands`, {
          method: "POST",
          headers: { [LAUNCH_TOKEN_HEADER]: token, [COMMAND_ID_HEADER]: randomUUID() },
          body: JSON.stringify(messages[cue]),
        });
        if (!ok) throw new Error("The bridge refused a GO.");
      },
      close,
    };
  } catch (error) {
    // The caller gets no object to close in this case, so whatever has already started must be
    // stopped here.
    await close();
    throw error;
  }
}
