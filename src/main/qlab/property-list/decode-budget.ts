/*
 * Walks the objects of a binary property list without building values, to learn whether decoding
 * stays within the limits. The first pass goes through the object table and checks references and
 * dictionary keys. The second starts at the root and adds up what each object expands to, so it
 * can rely on the references being valid. It computes each object's totals once and reuses them
 * wherever the object is referred to again, which keeps the work small even if the expanded value
 * would be huge.
 */
import { PLIST_KIND, PlistLayout, type PlistObject, PlistRefusal } from "./plist-layout";

// A property list may refer to the same object many times, so a small file can expand to a huge value. These limits
// apply to the expanded size.

const MAX_PLIST_DECODE_VISITS = 4_000_000;
const MAX_PLIST_DECODE_SCALAR_BYTES = 256 * 1024 * 1024;
const MAX_PLIST_DECODE_DEPTH = 128;

/** Throws unless the property list can be decoded within the limits. Doesn't check what the values mean. */
export function assertBinaryPlistDecodeBudget(file: Uint8Array): void {
  const layout = new PlistLayout(file);
  checkObjects(layout);
  checkUnfolded(layout);
}

/** Checks every object, even those that nothing refers to. */
function checkObjects(layout: PlistLayout): void {
  let references = 0;
  for (let id = 0; id < layout.objectCount; id += 1) {
    const object = layout.object(id);
    const own = referenceCount(object);
    references += own;
    // Checked before the members are read, so an oversized list is refused without looping over
    // it.
    if (references > MAX_PLIST_DECODE_VISITS || scalarBytes(object) > MAX_PLIST_DECODE_SCALAR_BYTES) {
      throw new PlistRefusal("over_budget");
    }
    // A dictionary's count covers keys and values, with the keys first. For two pairs it is 4, and
    // indexes 0 and 1 must be texts.
    const keys = object.kind === PLIST_KIND.dictionary ? own / 2 : 0;
    for (let index = 0; index < own; index += 1) {
      const member = layout.reference(object, index);
      const isThere = member < layout.objectCount;
      // The range check has to come first, because `layout.object` expects an existing number.
      if (!isThere || (index < keys && !isText(layout.object(member)))) throw new PlistRefusal("malformed");
    }
  }
}

/**
 * An object whose members are still being added up. `next` is the index of the reference to follow
 * next; the totals include the object itself.
 */
type Frame = {
  readonly id: number;
  readonly object: PlistObject;
  next: number;
  visits: number;
  scalarBytes: number;
  depth: number;
};

/**
 * An entry of 0 in `states` means that the object hasn't been reached yet.
 */
const OPEN = 1;
const DONE = 2;

function checkUnfolded(layout: PlistLayout): void {
  const states = new Uint8Array(layout.objectCount);
  // The limits keep the stored totals small enough for these array types: a depth is at most 128,
  // for example.
  const visits = new Uint32Array(layout.objectCount);
  const scalars = new Uint32Array(layout.objectCount);
  const depths = new Uint8Array(layout.objectCount);
  const stack: Frame[] = [];

  const open = (id: number) => {
    // The stack holds the path from the root to the current object, so its length is the current
    // depth.
    if (stack.length === MAX_PLIST_DECODE_DEPTH) throw new PlistRefusal("too_deep");
    const object = layout.object(id);
    states[id] = OPEN;
    stack.push({ id, object, next: 0, visits: 1, scalarBytes: scalarBytes(object), depth: 1 });
  };
  const addTo = (parent: Frame, child: number) => {
    // If each list holds the next one twice, visits go 1, 3, 7, 15 and so on. They pass the limit
    // at 4,194,303, after only 21 such lists.
    parent.visits += visits[child] ?? 0;
    parent.scalarBytes += scalars[child] ?? 0;
    parent.depth = Math.max(parent.depth, (depths[child] ?? 0) + 1);
    const isInBudget =
      parent.visits <= MAX_PLIST_DECODE_VISITS && parent.scalarBytes <= MAX_PLIST_DECODE_SCALAR_BYTES;
    if (!isInBudget) throw new PlistRefusal("over_budget");
    // Needed besides the check in `open`, because a finished object isn't opened again when it
    // turns up deeper in the tree.
    if (parent.depth > MAX_PLIST_DECODE_DEPTH) throw new PlistRefusal("too_deep");
  };

  open(layout.rootId);
  for (let frame = stack.at(-1); frame; frame = stack.at(-1)) {
    if (frame.next === referenceCount(frame.object)) {
      const { id } = frame;
      states[id] = DONE;
      visits[id] = frame.visits;
      scalars[id] = frame.scalarBytes;
      depths[id] = frame.depth;
      stack.pop();
      const parent = stack.at(-1);
      // Adds a child that was opened from its parent. A child that was already finished is added
      // below instead, so each reference counts once.
      if (parent) addTo(parent, id);
      continue;
    }
    const child = layout.reference(frame.object, frame.next);
    frame.next += 1;
    // An open object is on the path from the root, so this reference leads back into a container
    // of itself.
    if (states[child] === OPEN) throw new PlistRefusal("cycle");
    if (states[child] === DONE) addTo(frame, child);
    else open(child);
  }
}

function referenceCount({ kind, count }: PlistObject): number {
  return kind === PLIST_KIND.array || kind === PLIST_KIND.dictionary ? count : 0;
}

function isText({ kind }: PlistObject): boolean {
  return kind === PLIST_KIND.ascii || kind === PLIST_KIND.utf16;
}

/** Rough size of the value in memory. */
function scalarBytes({ kind, detail, count }: PlistObject): number {
  switch (kind) {
    case PLIST_KIND.ascii:
      return 3 * count;
    case PLIST_KIND.utf16:
      return 4 * count;
    case PLIST_KIND.data:
      return 64;
    case PLIST_KIND.integer:
      // Up to 4 bytes become a plain number, while wider integers are read through a bigint.
      return detail < 3 ? 8 : 32;
    case PLIST_KIND.date:
    case PLIST_KIND.uid:
      return 32;
    case PLIST_KIND.array:
    case PLIST_KIND.dictionary:
      return 0;
    default:
      return 8;
  }
}
