import { expect, test } from "vitest";
import { controllerSnapshot, uuid } from "../../../tests/builders/snapshots";
import { DodazezevSnapshotSchema } from "./controller-snapshot";

test("a complete snapshot is unchanged after parsing", () => {
  const snapshot = controllerSnapshot();
  expect(DodazezevSnapshotSchema.parse(snapshot)).toStrictEqual(snapshot);
});

test("missing values get defaults", () => {
  const { cloudEnd: _, cachedPackages: __, cloudAccountEmail: ___, ...snapshot } = controllerSnapshot();
  const { candidateId: ____, canInstall: _____, ...update } = snapshot.update;
  expect(DodazezevSnapshotSchema.parse({ ...snapshot, update })).toMatchObject({
    cloudEnd: { unconfirmed: false, retryAvailable: false, localRecoveryFailed: false },
    cachedPackages: [],
    cloudAccountEmail: null,
    update: { candidateId: null, canInstall: false },
  });
});

test("internal fields of the subtitle updater are removed, and other records reject unknown fields", () => {
  const operatorUpdate = {
    enabled: true,
    pending: { id: uuid(1), expectedVersion: 2, applying: false },
    applying: false,
    progress: null,
    error: null,
    checkError: null,
    outcome: { status: "retained", pendingId: uuid(1) },
    canApply: true,
  };
  const withUpdate = (update: object) => {
    const snapshot = controllerSnapshot();
    return { ...snapshot, cloudPackages: { ...snapshot.cloudPackages, operatorUpdate: update } };
  };
  const talkative = { ...operatorUpdate, timer: 5, pending: { ...operatorUpdate.pending, lines: [] } };
  expect(DodazezevSnapshotSchema.parse(withUpdate(talkative)).cloudPackages.operatorUpdate).toStrictEqual(
    operatorUpdate,
  );
  const unknownOutcome = { ...operatorUpdate, outcome: { status: "applied", pendingId: uuid(1) } };
  expect(DodazezevSnapshotSchema.safeParse(withUpdate(unknownOutcome)).success).toBe(false);
  expect(DodazezevSnapshotSchema.safeParse({ ...controllerSnapshot(), token: "secret" }).success).toBe(false);
});
