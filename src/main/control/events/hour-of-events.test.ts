/*
 * Runs a ConnectedControlStream against a practice cloud for 70 minutes of fake time, publishing a
 * move every 20 seconds. The clock is fake but the network is real, so each step of the clock is
 * followed by waiting until both sides agree. The span is long enough for the stream to be
 * replaced once, which is where a move could get lost or arrive twice.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DEVICE_ID, firstShowOf, takeThePhones } from "../../../../tests/builders/practice-station";
import { startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { activateConnectedControlTargets } from "../client/activate-targets";
import { ConnectedControlClient } from "../client/connected-control-client";
import { buildConnectedControlCommand } from "../protocol/control-command";
import { ConnectedControlStream } from "./connected-control-stream";

beforeEach(() => {
  // setImmediate is left out on purpose: until() needs the real one to let network replies in
  // while the clock stands still.
  vi.useFakeTimers({
    toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date", "performance"],
  });
  vi.spyOn(console, "info").mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The network takes real time, however fast the clock runs. */
async function until(isDone: () => boolean): Promise<void> {
  while (!isDone()) await new Promise((resolve) => setImmediate(resolve));
}

test("in an hour of moves, no event is missing or repeated", async () => {
  const cloud = await startPracticeCloud({ signingKey: createSigningKey(), targetCount: 1 });
  const { lines } = firstShowOf(cloud).newest;
  const [[channel] = []] = cloud.targets;
  const client = new ConnectedControlClient({ apiBaseUrl: cloud.apiBaseUrl });
  let lease = await takeThePhones(cloud, client);
  const [target = ""] = lease.targets;

  let sequence = 0;
  let index = 0;
  const publish = async (type: "show_live" | "move_to_sequence") => {
    sequence += 1;
    // Wraps around at the end of the show, so the test can publish more moves than there are
    // lines.
    index = sequence % lines.length;
    const input = {
      index,
      lineId: lines[index]?.lineId ?? null,
      ...(type === "show_live" && { payload: { active: true } }),
    };
    const parts = { lease, appliedRevision: null, type, input, publishSequence: sequence };
    await client.publish(target, lease, buildConnectedControlCommand(parts));
  };
  await publish("show_live");

  // Streams that the station holds open at the moment. It is 2 while an old and a new stream
  // overlap.
  let listening = 0;
  const moves: unknown[] = [];
  const failures: unknown[] = [];
  const stream = new ConnectedControlStream({
    // Reads the variable at each call, so a renewed lease is used from the next call on.
    current: () => ({
      target,
      scope: lease.scope,
      credential: lease.lease.credential,
      leaseId: lease.lease.leaseId,
      leaseGeneration: lease.lease.generation,
      expiresAt: Date.parse(lease.lease.expiresAt),
      authorityKey: "one operator",
      key: "one operator, one text",
    }),
    open: async (context, listener) => {
      listening += 1;
      await client.stream({ ...context, deviceId: DEVICE_ID, binding: lease.lease }, listener);
      listening -= 1;
    },
    onEvent: (event) => event.type === "move_to_sequence" && moves.push(event.publishSequence),
    // A new stream may take over only when it has reported the very last command. Accepting an
    // older one could hide a missed move.
    isPromotable: (proof) => proof.sequence === sequence && proof.index === index && proof.live === true,
    onFailure: (failure) => failures.push(failure),
  });
  stream.start();
  await until(() => channel?.openStreams === 1);
  // The service knows about the connection before the station does. Advancing the clock now would time out the attempt.
  await publish("move_to_sequence");
  await until(() => moves.at(-1) === sequence);

  // 4200 seconds in steps of 20 make 210 rounds, with one move each.
  for (let seconds = 0; seconds < 70 * 60; seconds += 20) {
    await vi.advanceTimersByTimeAsync(20_000);
    // The step may have opened or closed a stream. Publishing waits until the cloud counts as many
    // as the station.
    await until(() => channel?.openStreams === listening);
    // True in every third round, so the lease is renewed once a minute.
    if (seconds % 60 === 0) {
      lease = await client.renewLease(lease, DEVICE_ID);
      await activateConnectedControlTargets(client, lease, () => true);
    }
    await publish("move_to_sequence");
    await until(() => moves.at(-1) === sequence);
    stream.reconcile();
  }
  // Number 1 was the "show_live", so the moves start at 2. With one move before the loop and 210
  // in it, the last is 212 and the list has 211 entries.
  expect(moves).toEqual(Array.from({ length: sequence - 1 }, (_, position) => position + 2));
  expect(failures).toEqual([]);
  // The first stream and its single replacement.
  expect(cloud.requests.filter(({ endpoint }) => endpoint === "event_stream")).toHaveLength(2);
  expect(channel?.openStreams).toBe(1);
  stream.stop();
  await cloud.close();
});
