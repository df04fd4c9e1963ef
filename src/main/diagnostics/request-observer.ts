/*
 * Swaps the channel's `handle` for one that numbers and times each request around its handler.
 * Replies and exceptions both go to the diagnostics through `quietly`, and the page then gets the
 * same reply or error.
 */
import { printForDevelopers } from "../../common/error-kind";
import type { Channel } from "../../shell/contract";
import type { LocalDiagnostics } from "./local-diagnostics";
import { quietly } from "./quietly";
import { CRITICAL_OPERATIONS } from "./recordable-words";

/**
 * Records the results of all window requests whose handlers are registered from now on. Doesn't affect the page or
 * the handler.
 */
export function observeDiagnosticIpc(
  channel: Pick<Channel, "handle">,
  diagnostics: Pick<LocalDiagnostics, "record" | "observeResult">,
): void {
  // Taken out before the replacement below. Otherwise the new `handle` would call itself.
  const { handle } = channel;
  let lastAttempt = 0;
  channel.handle = (name, handler) =>
    handle(name, async (sender, argument) => {
      lastAttempt += 1;
      // A copy, because other requests raise `lastAttempt` while this one still waits for its
      // handler.
      const attempt = lastAttempt;
      const startedAt = performance.now();
      const observe = (reply: unknown) => {
        const elapsedMs = Math.round(performance.now() - startedAt);
        quietly(() => diagnostics.observeResult(name, reply, { attempt, elapsedMs }));
      };
      if (CRITICAL_OPERATIONS.has(name)) {
        quietly(() => diagnostics.record(name, "started", undefined, { attempt }));
      }
      let reply: unknown;
      try {
        reply = await handler(sender, argument);
      } catch (error) {
        observe({ ok: false, code: "thrown" });
        printForDevelopers(error);
        throw error;
      }
      observe(reply);
      return reply;
    });
}
