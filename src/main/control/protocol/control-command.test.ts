/*
 * Checks when a command for the phones names a script revision, and which one. `build` makes each
 * command from a minimal lease. A revision is expected only for a cue sent under control protocol
 * 2, where an applied correction (5) wins over the lease's own revision (3).
 */
import { expect, test } from "vitest";
import { buildConnectedControlCommand, type PublishedCommandType } from "./control-command";
import type { ConnectedControlLease } from "./lease-records";

const LEASE_ID = "7e2f3c1a-90b4-4d5e-8f6a-1b2c3d4e5f60";

interface CommandCase {
  readonly type: PublishedCommandType;
  readonly index?: number;
  readonly binding?: object;
  readonly appliedRevision?: number | null;
}

function build({
  type,
  index,
  binding = { controlProtocol: 2, contentRevision: 3 },
  appliedRevision = null,
}: CommandCase) {
  // The cast hides that scope, credential and generation are missing. The builder reads only the
  // lease's id, protocol and revision.
  const lease = { lease: { leaseId: LEASE_ID, ...binding } } as ConnectedControlLease;
  const input = index === undefined ? {} : { index };
  return buildConnectedControlCommand({ lease, appliedRevision, type, input, publishSequence: 1 });
}

// A `binding` in a row replaces the default whole, so `{}` removes the protocol as well as the
// revision.
test.each<CommandCase & { readonly revision: number | undefined }>([
  { type: "move_to_sequence", index: 1, revision: 3 },
  { type: "move_to_sequence", index: 1, appliedRevision: 5, revision: 5 },
  { type: "move_to_sequence", index: 1, binding: {}, revision: undefined },
  { type: "show_live", index: 1, revision: 3 },
  { type: "show_live", revision: undefined },
  { type: "viewer_blackout", binding: { controlProtocol: 2 }, revision: undefined },
])("$type at $index names the texts of revision $revision", ({ revision, ...parts }) => {
  const command = build(parts);
  expect(command.contentRevision).toBe(revision);
  expect(command.publisherId).toBe(`projector-${LEASE_ID}`);
  expect(build(parts).commandId).not.toBe(command.commandId);
});

test("a cue isn't sent if the revision of its script is unknown", () => {
  // Neither the lease nor a correction gives a revision here, so building fails before anything
  // can be sent.
  expect(() => build({ type: "move_to_sequence", index: 1, binding: { controlProtocol: 2 } })).toThrow(
    expect.objectContaining({ kind: "invalid_response", stage: "publish" }),
  );
});
