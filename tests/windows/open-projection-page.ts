import path from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, beforeAll } from "vitest";
import type { ProjectionBridge } from "../../src/common/contract/projection-bridge";
import type {
  ProjectionOutputSnapshot,
  ProjectionRenderAcknowledgement,
} from "../../src/common/contract/projection-snapshot";
import { LOCAL_APP_SCHEME, rendererUrl } from "../../src/common/page-address";
import { answerLocalAppRequest } from "../../src/main/windows/local-app-protocol";
import { engineAddress, privateAddress } from "../../src/shell/engine/private-addresses";
import { programFolder } from "../../tools/build-program";

const schemes = new Set([LOCAL_APP_SCHEME]);

/** Replaces the page's bridge to the main process. */
interface BridgeScript {
  readonly push: (snapshot: ProjectionOutputSnapshot) => void;
  readonly closeMenus: () => void;
  /** Requests and messages of the page, except acknowledgements. */
  readonly sent: unknown[];
  readonly acknowledgements: ProjectionRenderAcknowledgement[];
  /** Number of times that the page has returned the keyboard focus. */
  keyboardReturns: number;
  /** Result code of the next answers. */
  answerCode: "ok" | "live_locked";
  /** Whether the main process fails to handle the next acknowledgements. */
  rejectsAcknowledgements: boolean;
}

declare global {
  var bridgeScript: BridgeScript;
}

let browser: Browser;
let page: Page;
const errors: string[] = [];
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: "/usr/bin/chromium", args: ["--no-sandbox"] });
  page = await browser.newPage({ viewport: { width: 1280, height: 720 } });
  page.on("console", (message) => message.type() === "error" && errors.push(message.text()));
  await page.route("**/*", async (route) => {
    const url = privateAddress(route.request().url(), schemes) ?? "";
    const answer = await answerLocalAppRequest(url, path.resolve(programFolder(), "renderer"), "en");
    await route.fulfill(answerBody(answer));
  });
  await page.clock.install();
});
afterAll(() => browser.close());

/**
 * Opens the page of a projection window in a real browser, without the program. `meanwhile` is pushed before the first
 * snapshot arrives.
 */
export async function openProjectionPage(
  first: ProjectionOutputSnapshot,
  meanwhile?: ProjectionOutputSnapshot,
) {
  // Moves the mouse away from the toolbar, where the previous test may have left it.
  await page.mouse.move(5, 700);
  const bridge = await page.addInitScript(playBridge, { first, meanwhile });
  await page.goto(engineAddress(rendererUrl("projection"), schemes) ?? "");
  await bridge.dispose();
  let { revision } = meanwhile ?? first;
  await acknowledgement(revision);
  return {
    page,
    errors,
    /** Returns the page's acknowledgement. */
    async show(snapshot: ProjectionOutputSnapshot) {
      revision += 1;
      await page.evaluate((next) => bridgeScript.push(next), { ...snapshot, revision });
      return acknowledgement(revision);
    },
    /** Returns the messages of the page since the last call. */
    sent: () => page.evaluate(() => bridgeScript.sent.splice(0)),
  };
}

function answerBody({ status, headers, body }: Awaited<ReturnType<typeof answerLocalAppRequest>>) {
  return { status, headers: { ...headers }, body: typeof body === "string" ? body : Buffer.from(body) };
}

async function acknowledgement(revision: number): Promise<ProjectionRenderAcknowledgement> {
  const drawn = await page.waitForFunction(
    (wanted) => bridgeScript.acknowledgements.find((one) => one.revision === wanted),
    revision,
  );
  return (await drawn.jsonValue()) as ProjectionRenderAcknowledgement;
}

/** Runs in the page before its own script. */
function playBridge({
  first,
  meanwhile,
}: {
  readonly first: ProjectionOutputSnapshot;
  readonly meanwhile: ProjectionOutputSnapshot | undefined;
}): void {
  let push: BridgeScript["push"] = () => {};
  let closeMenus: BridgeScript["closeMenus"] = () => {};
  const answer = async (message: unknown) => {
    bridgeScript.sent.push(message);
    const code = bridgeScript.answerCode;
    return { ok: code === "ok", code };
  };
  globalThis.bridgeScript = {
    push: (snapshot) => push(snapshot),
    closeMenus: () => closeMenus(),
    sent: [],
    acknowledgements: [],
    keyboardReturns: 0,
    answerCode: "ok",
    rejectsAcknowledgements: false,
  };
  const bridge: ProjectionBridge = {
    getSnapshot: async () => {
      if (meanwhile) push(meanwhile);
      return first;
    },
    toggleFullscreen: () => answer("toggleFullscreen"),
    closeWindow: () => answer("closeWindow"),
    applyQuickAction: answer,
    acknowledgeRender: async (acknowledgement) => {
      bridgeScript.acknowledgements.push(acknowledgement);
      if (bridgeScript.rejectsAcknowledgements) throw new Error("The acknowledgement was not handled.");
    },
    setControlsMenuOpen: (isOpen) => {
      bridgeScript.sent.push(isOpen ? "menu open" : "menu closed");
    },
    pressShowKey: (code) => {
      bridgeScript.sent.push(`show key ${code}`);
    },
    returnKeyboard: () => {
      bridgeScript.keyboardReturns += 1;
    },
    onCloseControlsMenu: (listener) => {
      closeMenus = listener;
      return () => {};
    },
    onSnapshot: (listener) => {
      push = listener;
      return () => {};
    },
  };
  globalThis.lanternquillProjection = bridge;
}
