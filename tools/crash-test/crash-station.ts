import { KeyringDouble } from "../../tests/builders/keyring-double";
import { type PublishedShow, StationWithCache } from "../../tests/builders/package-cache";
import { developerSigningKey } from "../sample-show/signing-key";

/** Uses the same keys in every process, so that each can read what another has written. */
export function crashStation(rootDir: string): StationWithCache {
  return new StationWithCache({
    rootDir,
    keyring: new KeyringDouble(Buffer.alloc(32, "keyring")),
    signingKey: developerSigningKey(),
  });
}

/** Returns the state after a restart as a text, so that it can be compared. */
export function standOf({ verified }: Pick<PublishedShow, "verified">, activeCue: number): string {
  const { packageId, source } = verified.manifest;
  return `${source.showId}, package ${packageId}, cue ${activeCue}`;
}
