import { writeSync } from "node:fs";
import { crashStation, standOf } from "./crash-station";

// Runs in a process that will be killed. Before each write, prints the state that a restart must find after it. After
// each write, prints that it is complete.

const CUES_BETWEEN_PACKAGES = 4;

const [rootDir = ""] = process.argv.slice(2);
const station = crashStation(rootDir);
const store = station.openStore();
let revision = Date.now();
for (;;) {
  for (const showId of ["earnest", "hamlet", "macbeth"]) {
    revision += 1;
    const show = station.publish(showId, { revision });
    const { packageId, source, cueCount } = show.verified.manifest;
    await announce(standOf(show, 0), () => store.persist(show.archive, show.verified, showId));
    for (let step = 0; step < CUES_BETWEEN_PACKAGES; step += 1) {
      const activeCue = Math.floor(Math.random() * cueCount);
      const state = { packageId, revisionId: source.revisionId, activeCue, blackoutActive: false };
      await announce(standOf(show, activeCue), () => store.updateRecoveryState(state));
    }
  }
}

async function announce(stand: string, write: () => Promise<unknown>): Promise<void> {
  writeSync(1, `begin ${stand}\n`);
  await write();
  writeSync(1, `done ${stand}\n`);
}
