import type { PlistRecord, PlistUid, PlistValue } from "../../property-list/plist-value";
import type { KeyedArchive } from "./keyed-archive";

// Values in the format of the template's cues.

/** The number of a cue is either a text or an object that contains one. */
export function numberField(archive: KeyedArchive, { number }: PlistRecord, text: string): PlistUid {
  const template = archive.dereference(number);
  if (typeof template !== "object" || template === null) return archive.addObject(text);
  const holder = archive.objectAt(template, "number value");
  if (!("NS.string" in holder)) throw new Error("The QLab schema template has an invalid number value.");
  return archive.addObject({ ...holder, "NS.string": archive.addObject(text) });
}

export function notesField(archive: KeyedArchive, { notes }: PlistRecord, text: string): PlistUid {
  const template = archive.objectAt(notes, "notes value");
  if (!("NSString" in template)) throw new Error("The QLab schema template has no notes string slot.");
  return archive.addObject({ ...template, NSString: archive.addObject(text) });
}

/** All times are in seconds. */
export function timingFields<Name extends string>(
  archive: KeyedArchive,
  timing: Readonly<Record<Name, number>>,
): Readonly<Record<Name, PlistValue>> {
  const fields = Object.entries<number>(timing).map(([name, seconds]) => [name, archive.addReal(seconds)]);
  return Object.fromEntries(fields);
}
