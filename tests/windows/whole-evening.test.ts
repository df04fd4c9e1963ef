/*
 * Plays two evenings through the real console, with a practice cloud, phones, QLab and three
 * audience displays. A cue enters through a QLab script or a key, and is then looked for on the
 * console, in the output pages, in the pixels of the displays and on the phones. The tests share
 * one running program and one table of known pictures, so they work only in this order. Nearly
 * every check polls, because the parts follow a cue at their own pace.
 */
import { execFileSync } from "node:child_process";
import { createHash, randomUUID } from "node:crypto";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Phone } from "../../tools/practice-cloud/phone";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import type { ShowChannel } from "../../tools/practice-cloud/show-channel";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { fireBridgeScript } from "../builders/fire-bridge-script";
import { desktop } from "../desktop/own-desktop";
import { openScreen } from "../desktop/screen";
import { DISPLAY_SIZE } from "../desktop/virtual-desktop";
import { captionsOnOutputs, outputPages } from "./captions-on";
import { ProgramWithCloud, patience } from "./program-with-cloud";
import { computerWithQlab, sendAllCaptions } from "./running-beside-qlab";
import { closeOutputs, openProjectorSettings } from "./running-sample-show";
import { toggleFullScreen } from "./toggle-full-screen";

// An evening with everything that a theatre may have: the cloud, phones, QLab, and three displays for the audience.
// Then the next evening, after the show was deployed again. Each test continues where the previous one ended.

const show = forOneScreen(sampleShow());
/** Indexes of the lines for the audience. */
const spoken = show.lines.flatMap(({ kind }, index) => (kind === "dialogue" ? [index] : []));
/**
 * The script needs at least seven lines of dialogue. With fewer, the remaining names would fall
 * back to index 0.
 */
const [first = 0, second = 0, third = 0, fourth = 0, fifth = 0, sixth = 0, seventh = 0] = spoken;
/** Languages of the displays and the phones, in order. */
const LANGUAGES = ["en", "ja", "ar"] as const;
/**
 * One copy for each language, so all(true) is [true, true, true].
 */
const all = <Value>(value: Value) => LANGUAGES.map(() => value);
const CORRECTED = "Finished what, if I may ask?";

let computer: Awaited<ReturnType<typeof computerWithQlab>>;
let running: ProgramWithCloud;
let published: PublishedShow;
let channel: ShowChannel;
let phones: readonly Phone[];
const screen = await openScreen();

beforeAll(async () => {
  // Adds a display, so that the console has its own.
  await desktop.plugIn(3);
  // Makes the desktop behind the windows recognisable, because black would look like an output.
  execFileSync("xsetroot", ["-solid", "#ff00ff"]);
  // Comes first, because the program is started with this computer's launch settings.
  computer = await computerWithQlab(show);
  running = await ProgramWithCloud.start({ shows: [show], targetCount: 1 }, computer.launch);
  [published] = running.cloud.shows as [PublishedShow];
  channel = running.cloud.targets[0]?.[0] as ShowChannel;
  phones = LANGUAGES.map((language) => channel.openPhone(language));
});
afterAll(async () => {
  screen.close();
  await running.remove();
  await computer.close();
});

/**
 * A text must match the whole name, while a pattern sets its own limits. Taking the first match
 * avoids Playwright's error when several buttons fit.
 */
const button = (name: string | RegExp) =>
  running.controller.getByRole("button", { name, exact: typeof name === "string" }).first();
const click = (name: string | RegExp) => button(name).click();
const press = (key: string) => running.controller.keyboard.press(key);

/** Changes the show to one screen, while the theatre has three. */
function forOneScreen(description: ReturnType<typeof sampleShow>): ReturnType<typeof sampleShow> {
  // Overrides the count in each profile, so the three screens have to come from the operator's
  // choice and not from the show.
  const profiles = description.profiles.map(({ preset, setup }) => ({
    preset,
    setup: { ...setup, screenCount: "1" as const },
  }));
  return { ...description, profiles };
}

/** Opens each output on its display in full screen. */
async function openOutputs({ isFirstTime }: { readonly isFirstTime: boolean }): Promise<void> {
  const { controller, program } = running;
  await openProjectorSettings(controller);
  if (isFirstTime) await click("3 Screens");
  // Output 0 takes option 1, output 1 takes option 2, and so on. This agrees with lookAtDisplays,
  // which expects output 0 one display to the right of the console.
  for (const [index, output] of (await controller.locator("[data-output-id]").all()).entries()) {
    // Must be read before the click, so that the new page can be told from those already open.
    const known = outputPages(controller);
    await output.getByRole("combobox").selectOption({ index: index + 1 });
    await output.getByRole("button", { name: "Open projection window" }).click();
    const page = await program.page("projection", known);
    // Later openings leave this out, so the dark-stage check after them also shows that the
    // outputs cover their displays without help.
    if (isFirstTime) await toggleFullScreen(page);
  }
}

/** Runs the Script cue of a caption, as the sound operator's GO does. */
const go = (cue: number) =>
  fireBridgeScript(computer.scripts()[cue] ?? "", { ...computer, port: computer.bridgePort });

async function expectQlabToLead(): Promise<void> {
  const isArmed = () =>
    running.controller.evaluate(
      async () => (await globalThis.lanternquillDodazezev?.qlab.getSnapshot())?.input.armed,
    );
  // A missing bridge or snapshot gives undefined, which counts as not armed and is polled again.
  await expect.poll(isArmed, patience).toBe(true);
}

/** Checks the cue on the projections, on the console and on the phones. */
async function expectEverywhere(cue: number): Promise<void> {
  await expectOnStage(cue);
  await expectOnPhones(textsOf(cue));
}

async function expectOnStage(cue: number): Promise<void> {
  const line = running.controller.locator(".lnq-operator-transport__line strong");
  // Cues are counted from 0 but the console counts from 1, so cue 4 appears as "5".
  await expect.poll(() => line.innerText(), patience).toBe(String(cue + 1));
  const texts = textsOf(cue);
  const inPages = async () => {
    const captions = await captionsOnOutputs(running.controller);
    return LANGUAGES.map((language) => captions[language]?.text);
  };
  // Comes before the look at the pixels, because areOnDisplays remembers a new picture as the
  // right one for its text. Looking too early could teach it a wrong one.
  await expect.poll(inPages, patience).toEqual(texts);
  await expect.poll(() => areOnDisplays(texts), patience).toEqual(all(true));
}

const expectDarkStage = () => expect.poll(lookAtDisplays, patience).toEqual(all(DARK));

const expectOnPhones = (texts: readonly string[]) =>
  expect.poll(() => phones.map(({ shown }) => shown.at(-1)), patience).toEqual(texts);

/** Returns the current texts of a cue, including corrections. */
const textsOf = (cue: number) =>
  LANGUAGES.map((language) => published.newest.lines[cue]?.texts[language] ?? "");

/** Returns the settings of all screens, in order. */
async function looks() {
  const outputs = (await running.snapshot())?.projection.outputs ?? [];
  // Flattened into one object per screen, so that two moments can be compared with a single
  // toEqual.
  return outputs.map(({ enabled, expectedDisplayId, settings: { preset, setup } }) => ({
    ...preset,
    ...setup,
    enabled,
    expectedDisplayId,
  }));
}

/** Returns a fingerprint of what each of the audience's displays shows, read from the display server. */
const lookAtDisplays = () =>
  Promise.all(
    LANGUAGES.map(async (_, index) => {
      // The leftmost display belongs to the console. Index 0 therefore starts at one display
      // width, and index 2 at three.
      const place = { x: (index + 1) * DISPLAY_SIZE.width, y: 0, ...DISPLAY_SIZE };
      return fingerprint(await screen.pictureOf(place));
    }),
  );
const fingerprint = (pixels: Buffer) => createHash("sha256").update(pixels).digest("hex");
/**
 * Four zero bytes for each pixel. The comparison is exact, so a single lit pixel makes a display
 * count as not dark.
 */
const DARK = fingerprint(Buffer.alloc(DISPLAY_SIZE.width * DISPLAY_SIZE.height * 4));

/** Text that belongs to each fingerprint. */
const knownPictures = new Map<string, string>();

/**
 * Whether each display shows its text. The same text must always have the same picture, and different texts different
 * ones.
 */
async function areOnDisplays(texts: readonly string[]): Promise<readonly boolean[]> {
  const pictures = await lookAtDisplays();
  return texts.map((text, index) => {
    const picture = pictures[index] ?? DARK;
    // Black is not learned, and neither is a picture that already belongs to some text. If text A
    // has picture P and the display still shows P when B is expected, B stays unknown and the
    // answer is false until the picture changes.
    const isNew = picture !== DARK && ![...knownPictures.values()].includes(picture);
    // The first picture of a text is final. If the text later looks different, the comparison
    // below fails instead of learning the new look.
    if (isNew && !knownPictures.has(text)) knownPictures.set(text, picture);
    return knownPictures.get(text) === picture;
  });
}

test("the operator signs in, downloads the show and unlocks it", async () => {
  await running.signIn();
  await click(/^Sync to this/);
  await click(/^Open Live Console/);
  await running.enterPassword();
  await running.untilPhonesAre("connected");
});

test("the captions fit three displays and are added to QLab", async () => {
  await openOutputs({ isFirstTime: true });
  await click("Longest sentence");
  await click("Show Test Card");
  await running.controller.getByText("✓Test card confirmed on every output").waitFor();
  await click("Test Blackout");
  await expectDarkStage();
  await click("Test Current Cue");
  await running.controller.getByRole("heading", { name: "Ready", exact: true }).waitFor();
  await click("Save & Back to Console");
  // The test cue was visible until now, so this shows that leaving the settings clears the stage.
  await expectDarkStage();
  expect(await sendAllCaptions(running.controller)).toMatchObject({ code: "ok" });
});

test("the show goes live on the stage and on the phones", async () => {
  await click("Go Live");
  // The button marks that the show is live; the cue is checked after that.
  await button("End Show").waitFor();
  await expectEverywhere(first);
});

test("a GO steps everything, and the operator can intervene", async () => {
  await expectQlabToLead();
  await go(second);
  await expectEverywhere(second);
  await click("Open QLab control");
  await click("Switch to manual");
  await running.controller.getByText("Manual: QLab GO does not move the phones.").waitFor();
  // Steps from the second to the third line of dialogue, so the key has to pass over anything
  // between them that isn't spoken.
  await press("ArrowRight");
  await expectEverywhere(third);
  await click("Follow QLab again");
  await click("Open QLab control");
  // The next test begins with a GO, which would be lost on a console that still ignores QLab.
  await expectQlabToLead();
});

test("without a network the stage continues, and the phones catch up when it returns", async () => {
  const { faults } = running.cloud;
  const endpoints = ["token_refresh", "lease_admission", "lease_renewal", "command", "event_stream"] as const;
  // Broken before the streams are dropped, so that an attempt to reconnect already meets the
  // fault.
  for (const endpoint of endpoints) faults.break(endpoint, { status: 503, losesReply: true });
  channel.dropStreams();
  await running.untilPhonesAre("offline");
  await go(fourth);
  await expectOnStage(fourth);
  // The phones keep the last line they received. Checked after the stage, when the new cue has had
  // time to spread.
  await expectOnPhones(textsOf(third));
  for (const endpoint of endpoints) faults.mend(endpoint);
  // No second GO is sent: the phones must reach the current line by themselves.
  await expectEverywhere(fourth);
  await running.untilPhonesAre("connected");
});

test("another station takes over the phones, and the operator takes them back", async () => {
  running.cloud.takeOver(published);
  await running.untilPhonesAre("replaced");
  await go(fifth);
  await expectOnStage(fifth);
  // A station that has been replaced must not reach the phones, so the GO above leaves them empty.
  await expectOnPhones(all(""));
  await running.controller.locator("#phone-control-status").click();
  await click("Connect audience service");
  await running.enterPassword();
  await running.untilPhonesAre("connected");
  // Reconnecting is enough to bring the phones to the line on which the stage already stands.
  await expectEverywhere(fifth);
});

test("a line that is corrected in the intermission changes everywhere, and QLab stays in control", async () => {
  // Corrects the line after the current one, so that the new wording can be seen at the next GO.
  published.propose({ cueIndex: sixth, texts: { en: CORRECTED } });
  await click("Intermission");
  await expectOnPhones(all("Intermission"));
  await click("Update subtitles");
  await click("Apply update");
  await running.controller.getByText("Subtitles updated.").waitFor();
  await click("Intermission");
  await click("End intermission");
  // The intermission must not move the show, which resumes at the line where it stopped.
  await expectEverywhere(fifth);
  await expectQlabToLead();
  await go(sixth);
  // Makes sure that the expected texts include the correction. Otherwise the next check could pass
  // with the old wording.
  expect(textsOf(sixth)).toContain(CORRECTED);
  await expectEverywhere(sixth);
});

test("after a kill in mid-scene, the program restarts black at the same line, and everything follows again", async () => {
  await running.restart();
  await running.expectAccount("connected");
  await openOutputs({ isFirstTime: false });
  await click("Save & Back to Console");
  // The restarted program must stay dark until the operator goes live, although it knows the line.
  await expectDarkStage();
  await click("Go Live");
  await running.enterPassword();
  await button("End Show").waitFor();
  // The pictures learned before the kill still apply, so the lines must return pixel for pixel.
  await expectEverywhere(sixth);
  await expectQlabToLead();
  await go(seventh);
  await expectEverywhere(seventh);
});

test("the look of one screen is changed during the show, and the others stay the same", async () => {
  const before = await looks();
  const answers = await running.controller.evaluate(async () => {
    const bridge = globalThis.lanternquillDodazezev;
    const restored = [
      await bridge?.restoreProjectionSettings("main"),
      await bridge?.restoreProjectionSettings("screen-b"),
    ];
    const outputs = (await bridge?.getSnapshot())?.projection.outputs ?? [];
    const [, balcony] = outputs;
    if (!balcony) throw new Error("There is no second screen.");
    const { preset, setup } = balcony.settings;
    // Built from the settings just read, so that the name, the colour and the offset are the only
    // changes.
    const edited = await bridge?.updateProjectionSettings({
      outputId: "screen-b",
      preset: { ...preset, name: "Balcony", textColor: "#ffe0a0" },
      setup: { ...setup, offsetYPercent: 10 },
    });
    return [...restored, edited];
  });
  // Two answers for the restored screens and one for the edited one.
  expect(answers).toEqual(Array(3).fill({ ok: true, code: "ok" }));
  const [stage, balcony, gallery] = await looks();
  expect(balcony).toMatchObject({ name: "Balcony", textColor: "#ffe0a0", offsetYPercent: 10 });
  // The first screen was restored too, so this also expects that restoring it changes nothing
  // there.
  expect([stage, gallery]).toEqual([before[0], before[2]]);
  // Changing a look must neither close an output nor open another.
  expect(outputPages(running.controller)).toHaveLength(3);
  // From now on, the same texts have different pictures.
  knownPictures.clear();
});

test("a blackout makes everything dark, and so does the end of the show", async () => {
  await press("Space");
  await expectDarkStage();
  await expectOnPhones(all(""));
  // The same key lifts the blackout, and the line from before it must return.
  await press("Space");
  await expectEverywhere(seventh);
  // QLab must be in control again before the next GO.
  await expectQlabToLead();
  await click("End Show");
  await expectDarkStage();
  await expectOnPhones(all("The show has not begun."));
});

test("the second evening starts with the same looks and displays, and a dark stage", async () => {
  const before = await looks();
  await closeOutputs(running.controller);
  await click("Back to shows");
  // The theatre has deployed the show again with a revised script.
  const revised = forOneScreen(sampleShow({ revision: 2 }));
  // A new job ID lets the wait below tell this deployment from the first one.
  const source = { ...revised.source, jobId: randomUUID() };
  running.cloud.addShow({ ...revised, source });
  await click("Refresh projects");
  await click(/^Review update/);
  await click("Sync and activate");
  // Restarting before the new package is active could bring back the old show.
  await expect.poll(async () => (await running.snapshot())?.package?.jobId, patience).toBe(source.jobId);
  await running.restart();
  // The revised show asks for one screen again, yet the operator's three screens must survive both
  // the update and the restart.
  expect(await looks()).toEqual(before);

  await click(/^Open Live Console/);
  await running.enterPassword();
  await openOutputs({ isFirstTime: false });
  await click("Show Safe Area Guide");
  // The second click switches the guide off again, so that the stage can be dark afterwards.
  await click("Show Safe Area Guide");
  await click("Save & Back to Console");
  await expectDarkStage();
  expect(await looks()).toEqual(before);
  await click("Go Live");
  await button("End Show").waitFor();
  // Compared once more, because going live must not replace the operator's looks with those of the
  // new show.
  expect(await looks()).toEqual(before);
});
