import { expect, test } from "vitest";
import { controllerSnapshot, uuid } from "../../../tests/builders/snapshots";
import { DodazezevSnapshotSchema } from "./controller-snapshot";

test("a full snapshot crosses unchanged", () => {
  const snapshot = controllerSnapshot();
  expect(DodazezevSnapshotSchema.parse(snapshot)).toStrictEqual(snapshot);
});

test("what a service leaves out is filled in", () => {
  const { cloudEnd: _, cachedPackages: __, cloudAccountEmail: ___, ...snapshot } = controllerSnapshot();
  const { candidateId: ____, canInstall: _____, ...update } = snapshot.update;
  expect(DodazezevSnapshotSchema.parse({ ...snapshot, update })).toMatchObject({
    cloudEnd: { unconfirmed: false, retryAvailable: false, localRecoveryFailed: false },
    cachedPackages: [],
    cloudAccountEmail: null,
    update: { candidateId: null, canInstall: false },
  });
});

test("the subtitle updater's inner matters stay in the main process, and other records hold none", () => {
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
