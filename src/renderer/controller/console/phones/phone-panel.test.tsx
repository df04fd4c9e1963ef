// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { cloudPackage, controllerSnapshot } from "../../../../../tests/builders/snapshots";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import { settle } from "../../controller-page.test-data";
import type { Surface } from "../../page/surfaces";
import { changed, type SnapshotChange } from "../../prepared-show.test-data";
import { presentPhoneDelivery } from "./phone-delivery";
import { PhonePanel } from "./phone-panel";
import { PhoneStatusChip } from "./phone-status-chip";
import { type PhonePanelProps, usePhonePanel } from "./use-phone-panel";

/**
 * The link status must carry this same job id, because the panel treats a status for another job
 * as unverified.
 */
const { jobId, audienceUrl } = cloudPackage();
const live = changed(controllerSnapshot(), { locale: "en" });
const linkIs = (status: "verified" | "unverified") =>
  changed(live, { cloudPackages: { audienceLink: { jobId, status } } });

// Each row changes just the phone control state of a live snapshot. In the second row the missing
// index becomes a dash, and the cloud's blackout differs from the local state, which adds the
// resync hint. The offline row expects an empty receipt, because the connection isn't
// acknowledged.
test.each<{ readonly phones: SnapshotChange["phoneControl"]; readonly receipt: string }>([
  { phones: { cloudAckIndex: 11 }, receipt: "Viewer Live acknowledged · Cloud cue: 12" },
  {
    phones: { cloudAckIndex: null, cloudLive: null, cloudBlackout: true },
    receipt:
      "Waiting for Viewer Live acknowledgement · Current local state needs confirmation before cloud resync. · Cloud cue: —",
  },
  { phones: { resyncStatus: "publishing" }, receipt: "Sending current state…" },
  { phones: { status: "offline" }, receipt: "" },
])("state of the phones: $receipt", ({ phones = {}, receipt }) => {
  expect(presentPhoneDelivery(changed(live, { phoneControl: phones })).receipt).toBe(receipt);
});

// `text` is split off in the test, and the rest of the row is the change to the snapshot. The
// third row shows that `dozAccess` doesn't influence the text, the fourth that a running
// reconnection keeps the request for the password away.
test.each<SnapshotChange & { readonly text: string }>([
  { text: "Offline — local projection continues" },
  { phoneControl: { requiresUnlock: true }, text: "Enter the DOZ password to continue." },
  // The program has given up.
  {
    phoneControl: { requiresUnlock: true },
    dozAccess: "offline_resume",
    text: "Enter the DOZ password to continue.",
  },
  {
    phoneControl: { requiresUnlock: true },
    reconnectsPhones: true,
    text: "Offline — local projection continues",
  },
])("state of disconnected phones: $text", ({ text, ...change }) => {
  // The offline status goes in first and the row on top of it. This relies on `changed` merging
  // nested objects, since a row with only `requiresUnlock` must keep the status.
  const offline = changed(live, { phoneControl: { status: "offline" } });
  expect(presentPhoneDelivery(changed(offline, change)).statusText).toBe(text);
});

// The queries search the whole document, so a panel left over from an earlier test would produce
// duplicate buttons.
afterEach(cleanup);

type HeaderProps = Pick<PhonePanelProps, "options"> & Moment;

/**
 * Places the chip and the panel side by side with one shared panel state, so that a press on the
 * chip can open a panel it doesn't contain.
 */
function Header({ snapshot, options, selectedSurface = "console" }: HeaderProps) {
  const panel = usePhonePanel({ snapshot, selectedSurface });
  return (
    <>
      <PhoneStatusChip snapshot={snapshot} panel={panel} />
      <PhonePanel snapshot={snapshot} options={options} panel={panel} />
    </>
  );
}

type Moment = { readonly snapshot: DodazezevSnapshot; readonly selectedSurface?: Surface };

function openHeader(snapshot = linkIs("verified")) {
  const asked: string[] = [];
  const answer = { ok: true };
  // Any property read from this bridge is an async method that records its name and first argument
  // and resolves to the shared `answer`. A test can therefore change `answer.ok` between two
  // presses.
  const bridge = new Proxy({} as ControllerBridge, {
    get: (_, name) => async (value?: unknown) => {
      // A call without an argument joins to a name with a trailing space, which `trim` removes.
      asked.push([name, value].join(" ").trim());
      return answer;
    },
  });
  const options = {
    bridge,
    runPhoneAction: async (request: () => Promise<{ readonly ok: boolean }>) => (await request()).ok,
  };
  const { rerender } = render(<Header snapshot={snapshot} options={options} />);
  const press = (name: string) =>
    settle(() => {
      // A real press sends a pointerdown before the click. Both are needed here, because a
      // pointerdown outside the panel closes it: if one on the links button did so too, the click
      // would open the panel again instead of closing it.
      const button = screen.getByRole("button", { name });
      fireEvent.pointerDown(button);
      fireEvent.click(button);
    });
  return {
    asked,
    answer,
    press,
    // Rerendering keeps the mounted components, so the panel's state survives and the reaction to
    // a new snapshot or surface can be observed.
    push: (moment: Moment) => settle(() => rerender(<Header {...moment} options={options} />)),
  };
}

/**
 * The heading exists only while the panel is open, so null means closed.
 */
const face = () => screen.queryByRole("heading")?.textContent ?? null;

// The chip always selects the connection, so a second press leaves it open. The links button
// toggles: it switches from the connection to the links, and closes the panel when the links are
// already shown.
test("shows the links or the connection, and closes when the operator leaves the console", async () => {
  const { press, push } = openHeader();
  const [links, connection] = ["Audience URL & QR code", "Connected"];
  await press(connection);
  expect(face()).toBe(connection);
  await press(connection);
  expect(face()).toBe(connection);
  await press(links);
  expect(face()).toBe(links);
  await press(links);
  expect(face()).toBeNull();
  for (const leave of [
    () => fireEvent.keyDown(document.body, { key: "Escape" }),
    () => fireEvent.pointerDown(document.body),
    () => push({ snapshot: live, selectedSurface: "settings" }),
  ]) {
    // Opens the panel again before each way of leaving, so that no round passes merely because the
    // previous one closed it.
    await press(links);
    await settle(leave);
    expect(face()).toBeNull();
  }
});

test("only offers a link that the cloud has just confirmed", async () => {
  const { asked, answer, press, push } = openHeader();
  await press("Audience URL & QR code");
  answer.ok = false;
  await press("Copy URL");
  await press("Show QR code");
  // With `??` the second query runs when the first finds nothing, so the result is null only if
  // both the "Copied" label and the QR code are absent.
  expect(screen.queryByRole("button", { name: "Copied" }) ?? screen.queryByRole("img")).toBeNull();
  answer.ok = true;
  await press("Copy URL");
  await press("Show QR code");
  expect(screen.getByRole("button", { name: "Copied" })).toBeTruthy();
  expect(screen.getByRole("img", { name: "Audience QR code" })).toBeTruthy();
  expect(asked).toContain(`copyAudienceUrl ${audienceUrl}`);

  // The link itself is unchanged, so the copy button keeps its state and still reads "Copied", but
  // it is disabled. The QR code disappears although the operator hasn't hidden it.
  await push({ snapshot: linkIs("unverified") });
  expect(screen.queryByRole("img")).toBeNull();
  expect(screen.getByRole<HTMLButtonElement>("button", { name: "Copied" }).disabled).toBe(true);
});

test("says so if the link is too long for a QR code", async () => {
  // The 3000 characters exceed what the largest QR code can hold at error correction level M, so
  // creating it throws and the message takes its place.
  const long = { ...cloudPackage(), audienceUrl: `https://captions.example/${"x".repeat(3000)}` };
  const { press } = openHeader(changed(linkIs("verified"), { cloudPackages: { packages: [long] } }));
  await press("Audience URL & QR code");
  await press("Show QR code");
  expect(screen.getByText("This URL is too long for a QR code.")).toBeTruthy();
});

test("phones that are connected but don't follow are shown as a failure", () => {
  // The connection itself is up in this snapshot. The live phase combined with the blocked resync
  // is what selects the "ahead" text.
  openHeader(changed(live, { phoneControl: { resyncStatus: "blocked" } }));
  expect(screen.getByRole("button", { name: "Phones are ahead" }).dataset.tone).toBe("danger");
});

test("phones that wait for a correction of the script show that reason", () => {
  const contentUpdate = {
    jobId: live.package?.jobId ?? "",
    contentRevision: 2,
    deploymentGeneration: 1,
    updatedAt: "2026-01-01T00:00:00.000Z",
    status: "error",
    changedLineCount: null,
    failureCode: "download_failed",
    canApply: false,
    reasonKey: "required_by_phones",
  } as const;
  // The resync is needed as well, yet the content update decides the text, because it is checked
  // first.
  openHeader(changed(live, { phoneControl: { resyncStatus: "needed" }, cloudPackages: { contentUpdate } }));
  expect(screen.getByRole("button", { name: "Newer subtitles needed" })).toBeTruthy();
});
