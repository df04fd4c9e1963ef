import { readFileSync } from "node:fs";
import type { ProjectionOperatorShortcutCode } from "@lanternquill/projection-core/operator/shortcuts";
import { act } from "@testing-library/react";
import type { ControllerBridge } from "../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { startControllerPage } from "./controller-page";
import { cuesFrom, preparedShow } from "./prepared-show.test-data";

// The test's DOM doesn't implement popovers.
HTMLElement.prototype.showPopover ??= () => {};

/** A bridge that accepts every request, except for those that the test answers itself. */
export function scriptedBridge(answers: Partial<ControllerBridge> = {}) {
  const asked: string[] = [];
  const listeners = new Set<(snapshot: DodazezevSnapshot) => void>();
  const keyListeners = new Set<(code: ProjectionOperatorShortcutCode) => void>();
  const own: Partial<ControllerBridge> = {
    qlab: {
      getSnapshot: () => Promise.reject(new Error("QLab is not there.")),
      onChanged: () => () => {},
    } as unknown as ControllerBridge["qlab"],
    onSnapshot: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    onShowKey: (listener) => {
      keyListeners.add(listener);
      return () => keyListeners.delete(listener);
    },
    searchCues: async (_query, window) => ({
      ok: true,
      results: window ? cuesFrom(window.offset, window.limit) : [],
    }),
    getProjectionSettingsPreview: async () => ({ ok: false, code: "not_ready" }),
    ...answers,
  };
  const bridge = new Proxy(own, {
    get: (target, name: keyof ControllerBridge) =>
      target[name] ??
      (async (...values: readonly unknown[]) => {
        asked.push([name, ...values.map((value) => JSON.stringify(value))].join(" "));
        return { ok: true, code: "ok" };
      }),
  }) as ControllerBridge;
  return {
    bridge,
    /** Requests that the test didn't answer itself, such as `openProjection "main" "2"`. */
    asked,
    push: (snapshot: DodazezevSnapshot) =>
      act(async () => {
        for (const listener of listeners) listener(snapshot);
      }),
    /** Simulates a key press in an output's window. */
    pressInOutput: (code: ProjectionOperatorShortcutCode) =>
      act(async () => {
        for (const listener of keyListeners) listener(code);
      }),
  };
}

/** Loads the real markup of index.html into the test's document. */
export function loadPageMarkup(): void {
  const markup = readFileSync("src/renderer/controller/index.html", "utf8");
  document.body.innerHTML = /<body[^>]*>([\s\S]*)<\/body>/.exec(markup)?.[1] ?? "";
}

export function textOf(id: string): string {
  return document.getElementById(id)?.textContent ?? "";
}

/**
 * Opens the whole page with a scripted main process. Its global listeners stay, so open only one page in each test
 * file.
 */
export async function openPage(answers: Partial<ControllerBridge> = {}) {
  loadPageMarkup();
  let shown = preparedShow();
  const scripted = scriptedBridge({ getSnapshot: async () => shown, ...answers });
  const page = await act(async () => startControllerPage(scripted.bridge));
  return {
    page,
    asked: scripted.asked,
    pressInOutput: scripted.pressInOutput,
    push: (snapshot: DodazezevSnapshot) => {
      shown = snapshot;
      return scripted.push(snapshot);
    },
  };
}

/** Runs the given action, then waits until every answer has arrived and been rendered. */
export function settle(doing: () => unknown = () => {}): Promise<void> {
  return act(async () => {
    await doing();
    await new Promise((resolve) => setTimeout(resolve));
  });
}
