import { KeyringDouble } from "./keyring-double";
import { StationWithCache } from "./package-cache";
import { temporaryFolder } from "./temporary-folder";

/** A station with an empty cache, and the parts that a test may want to change. */
export function newStation(now: () => number) {
  const rootDir = temporaryFolder();
  const keyring = new KeyringDouble();
  const station = new StationWithCache({ rootDir, keyring, now });
  return { rootDir, keyring, station, store: station.openStore() };
}
