/*
 * Writes a library of two shows over and over and checks that reading it back gives the same
 * content. Each write may reuse JSON cached by an earlier one, so a mistake in joining or cutting
 * that text would only show after several writes. The events of one show grow and lose their
 * oldest, while those of the other must stay the same until it is played at the end.
 */
import { expect, test } from "vitest";
import { newStation } from "../../../../tests/builders/new-station";
import { unwrapChannelSecret, wrapInPieces } from "../../secrets/secret-namespace";
import type { ActivePackageMetadata } from "./cached-package-record";
import { parseLibrary, replaceEntry, serializeLibrary } from "./package-library";

type Event = ActivePackageMetadata["offlineLedgerEvents"][number];

/**
 * Low enough to be exceeded: 150 events plus 90 added make 240, so the 10 oldest are dropped, the
 * first at step 54.
 */
const KEPT = 230;

/** The library as it is read after a restart. */
function written(library: ReturnType<typeof parseLibrary>): ReturnType<typeof parseLibrary> {
  const pieces = [...wrapInPieces("channel", serializeLibrary(library))].map((piece) => Buffer.from(piece));
  return parseLibrary(unwrapChannelSecret("channel", Buffer.concat(pieces).toString()));
}

test("a library that is written many times contains every event", async () => {
  const { station, store } = newStation(Date.now);
  for (const showId of ["hamlet", "earnest"]) {
    const { archive, verified } = station.publish(showId);
    // Quotes, backslashes and umlauts need care, because the library's JSON is itself wrapped as
    // text.
    await store.persist(archive, verified, 'Grüße \\ "Bunbury"');
  }
  const entries = (await store.listCached()).map(({ metadata }) => metadata);
  const active = entries.at(-1) as ActivePackageMetadata;
  const { tenantId = "", showId, jobId, packageId } = active.package;
  let made = 0;
  // The counter is shared by both shows, so no id occurs twice.
  const newEvent = (): Event => {
    made += 1;
    const time = new Date(made).toISOString();
    return {
      ...{
        id: `${made}`,
        tenantId,
        showId,
        jobId,
        broadcastId: null,
        outputId: "main",
        commandId: `"${made}"`,
      },
      commandType: "blackout",
      sequence: null,
      lineId: "é\\",
      issuedAt: time,
      localAppliedAt: time,
      cloudPublishStatus: "failed",
    };
  };
  let library = parseLibrary(
    JSON.stringify({
      kind: "lanternquill.projector_dodazezev.package_library",
      schemaVersion: 2,
      activePackageId: packageId,
      packages: entries.map((entry) => ({
        ...entry,
        offlineLedgerEvents: Array.from({ length: 150 }, newEvent),
      })),
    }),
  );
  const before = library.packages[0]?.offlineLedgerEvents;
  for (let step = 0; step < 60; step += 1) {
    const entry = library.packages[1] as ActivePackageMetadata;
    const added = Array.from({ length: step % 4 }, newEvent);
    const offlineLedgerEvents = [...entry.offlineLedgerEvents, ...added].slice(-KEPT);
    library = replaceEntry(library, entry, { ...entry, activeCue: step % 10, offlineLedgerEvents });
    // The loop continues with `library`, not the copy read back, because cached JSON is found by
    // event object and parsing creates new objects.
    expect(written(library)).toEqual(library);
  }
  expect(library.packages[1]?.offlineLedgerEvents).toHaveLength(KEPT);
  expect(written(library).packages[0]?.offlineLedgerEvents).toEqual(before);
  // Now the other show is played.
  const other = library.packages[0] as ActivePackageMetadata;
  const played = { ...other, offlineLedgerEvents: [...other.offlineLedgerEvents, newEvent()] };
  // The 150 events from the start and the new one.
  expect(written(replaceEntry(library, other, played)).packages[0]?.offlineLedgerEvents).toHaveLength(151);
});
