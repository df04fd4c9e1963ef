import * as z from "zod";
import type { PageChannel } from "../../bridge/page-channel";
import { watchWindowHandles } from "./window-handles";

const EdgeSchema = z.union([z.literal(-1), z.literal(0), z.literal(1)]);
const named = { name: z.string(), argument: z.unknown().optional() };

/** Messages from a page to the main process. */
export const PageMessageSchema = z.discriminatedUnion("kind", [
  z.strictObject({ kind: z.literal("invoke"), id: z.number(), ...named }),
  z.strictObject({ kind: z.literal("send"), ...named }),
  z.strictObject({ kind: z.literal("key"), key: z.string(), code: z.string(), isRepeat: z.boolean() }),
  z.strictObject({ kind: z.literal("shortcut"), command: z.number() }),
  z.strictObject({ kind: z.literal("held"), edges: z.strictObject({ x: EdgeSchema, y: EdgeSchema }) }),
  z.strictObject({ kind: z.literal("dragged"), x: z.number(), y: z.number() }),
  z.strictObject({ kind: z.literal("painted") }),
]);
export type PageMessage = z.infer<typeof PageMessageSchema>;

/** Messages from the main process to a page. */
export type ShellMessage =
  | { readonly kind: "reply"; readonly id: number; readonly value?: unknown }
  | { readonly kind: "failure"; readonly id: number; readonly message: string }
  | { readonly kind: "push"; readonly name: string; readonly payload?: unknown }
  | ({ readonly kind: "keys" } & KeyTable)
  /** Whether the user can resize the window by the page's edges. */
  | { readonly kind: "edges"; readonly areResizable: boolean };

export interface Shortcut {
  readonly command: number;
  /** Like `KeyboardEvent.key`, with letters in lower case. */
  readonly key: string;
  readonly hasControl: boolean;
  readonly hasAlt: boolean;
  readonly hasShift: boolean;
  readonly hasMeta: boolean;
}

export interface KeyTable {
  /** Matched by `key` or physical `code`. */
  readonly captured: readonly string[];
  readonly shortcuts: readonly Shortcut[];
}

/** Marks the console message that passes the receiving function to the main process. */
export const RECEIVER_MARK = "lanternquill-receiver";

/**
 * Returns the script that runs in each new document before any script of the page. The binding and the channel are
 * only accessible while it runs, so page code can't use them.
 */
export function pageScript(settings: {
  readonly binding: string;
  readonly originPattern: string;
  readonly bridgeScript: string;
}): string {
  const { binding, originPattern, bridgeScript } = settings;
  const parameters = [binding, originPattern, RECEIVER_MARK].map((value) => JSON.stringify(value)).join(", ");
  return `(() => {
  const channel = (${preparePage})(${parameters}, ${watchWindowHandles});
  if (!channel) return;
  globalThis.__lanternquillPageChannel = channel;
  try {
${bridgeScript}
  } finally {
    delete globalThis.__lanternquillPageChannel;
  }
})();`;
}

/** Sent to the page as source text, so it can't use anything outside of this function. */
function preparePage(
  binding: string,
  originPattern: string,
  receiverMark: string,
  watchHandles: typeof watchWindowHandles,
): PageChannel | null {
  const scope = globalThis as unknown as Record<string, unknown>;
  const sendText = scope[binding] as (text: string) => void;
  delete scope[binding];
  if (globalThis.top !== globalThis.self || !new RegExp(originPattern).test(location.origin)) return null;

  const { parse, stringify } = JSON;
  const { create, defineProperty, keys: keysOf } = Object;
  const { isArray } = Array;
  const { fromCharCode } = String;
  const set = (target: object, key: string, value: unknown, enumerable: boolean) => {
    const property = create(null);
    property.value = value;
    property.enumerable = enumerable;
    defineProperty(target, key, property);
  };
  // Copies a value for `JSON.stringify`. A page script could add "toJSON" to all objects and so replace values that
  // the bridge has checked. The copy's own "toJSON" prevents that. Uses only functions saved above, because page
  // scripts can replace the others.
  const plain = (value: unknown): unknown => {
    if (typeof value !== "object" || value === null) return value;
    const copy = isArray(value) ? [] : create(null);
    const names = keysOf(value);
    for (let index = 0; index < names.length; index += 1) {
      const name = names[index] as string;
      set(copy, name, plain((value as Record<string, unknown>)[name]), true);
    }
    set(copy, "toJSON", undefined, false);
    return copy;
  };
  const sendMessage = (message: PageMessage) => sendText(stringify(plain(message)));
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  const listeners = new Map<string, Set<(payload: unknown) => void>>();
  let lastId = 0;
  let keyTable: KeyTable = { captured: [], shortcuts: [] };

  const receive = (text: string) => {
    const message: ShellMessage = parse(text);
    if (message.kind === "keys") {
      keyTable = message;
    } else if (message.kind === "edges") {
      setResizable(message.areResizable);
    } else if (message.kind === "push") {
      for (const listener of [...(listeners.get(message.name) ?? [])]) {
        try {
          listener(message.payload);
        } catch (error) {
          reportError(error);
        }
      }
    } else {
      const call = waiting.get(message.id);
      waiting.delete(message.id);
      if (message.kind === "reply") call?.resolve(message.value);
      else call?.reject(new Error(message.message));
    }
  };
  // Passes the function to the main process as an argument of a console message, so that it needn't be global.
  console.debug(receiverMark, receive);

  // On a non-Latin keyboard, Ctrl+V doesn't report "v" as its key. The key code is that of the Latin letter.
  const nameOf = ({ key, keyCode }: KeyboardEvent) =>
    (keyCode >= 65 && keyCode <= 90 ? fromCharCode(keyCode) : key).toLowerCase();
  // Whether the browser itself would handle the key, for example to close the window, reload, print or search.
  const isForBrowser = (event: KeyboardEvent) => {
    if (event.getModifierState("AltGraph")) return false;
    const isEditing = (event.ctrlKey || event.metaKey) && !event.altKey && /^[acvxyz]$/.test(nameOf(event));
    const isMovingInText = /^(Arrow|Home|End|Backspace|Delete|Insert)/.test(event.key) && !event.altKey;
    if (isEditing || isMovingInText) return false;
    if (event.ctrlKey || event.altKey || event.metaKey) return true;
    return /^(F\d+|Browser|Launch)/.test(event.key) || (event.shiftKey && event.key === "Escape");
  };
  const onKey = (event: KeyboardEvent) => {
    const isDown = event.type === "keydown";
    const stop = () => {
      event.preventDefault();
      event.stopImmediatePropagation();
    };
    if (keyTable.captured.includes(event.key) || keyTable.captured.includes(event.code)) {
      stop();
      if (isDown) sendMessage({ kind: "key", key: event.key, code: event.code, isRepeat: event.repeat });
      return;
    }
    const shortcut = keyTable.shortcuts.find(
      ({ key, hasControl, hasAlt, hasShift, hasMeta }) =>
        (nameOf(event) === key || event.code === `Digit${key}`) &&
        event.ctrlKey === hasControl &&
        event.altKey === hasAlt &&
        event.shiftKey === hasShift &&
        event.metaKey === hasMeta,
    );
    if (shortcut) {
      stop();
      if (isDown && !event.repeat) sendMessage({ kind: "shortcut", command: shortcut.command });
    } else if (isForBrowser(event)) event.preventDefault();
  };
  addEventListener("keydown", onKey, { capture: true });
  addEventListener("keyup", onKey, { capture: true });

  const setResizable = watchHandles(sendMessage);

  const refuse = (event: Event) => event.preventDefault();
  // Disables the browser's own context menu and zoom.
  addEventListener("contextmenu", refuse);
  addEventListener("wheel", (event) => event.ctrlKey && refuse(event), { capture: true, passive: false });
  // Otherwise a dropped file would open in a new window.
  addEventListener("dragover", refuse);
  addEventListener("drop", refuse);
  // Makes the browser ask before it closes the window, so that the main process can decide.
  addEventListener("beforeunload", refuse);
  globalThis.open = () => null;

  const painted = () =>
    requestAnimationFrame(() => requestAnimationFrame(() => sendMessage({ kind: "painted" })));
  addEventListener("DOMContentLoaded", painted, { once: true });

  return Object.freeze({
    invoke: (name: string, argument?: unknown) =>
      new Promise<unknown>((resolve, reject) => {
        lastId += 1;
        waiting.set(lastId, { resolve, reject });
        sendMessage({ kind: "invoke", id: lastId, name, argument });
      }),
    send: (name: string, argument?: unknown) => sendMessage({ kind: "send", name, argument }),
    on: (name: string, listener: (payload: unknown) => void) => {
      const registered = listeners.get(name) ?? new Set();
      listeners.set(name, registered);
      const entry = (payload: unknown) => listener(payload);
      registered.add(entry);
      return () => {
        registered.delete(entry);
      };
    },
  });
}
