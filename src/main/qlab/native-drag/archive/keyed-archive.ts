import {
  isPlistRecord,
  isUid,
  PlistReal,
  type PlistRecord,
  type PlistUid,
  type PlistValue,
} from "../../property-list/plist-value";
import { readBinaryPlist } from "../../property-list/read-plist";
import { serializeBinaryPlist } from "../../property-list/serialize-plist";

/** Locates a number: the index of an object, or a field of that object. */
export type NumberPath = number | readonly [index: number, field: string];

/**
 * An archive in the format of macOS's NSKeyedArchiver: a list of objects that refer to each other by index. Objects
 * are only added. A replaced one stays in the list without references.
 */
export class KeyedArchive {
  readonly #fields: PlistRecord;
  readonly #objects: PlistValue[];

  private constructor(fields: PlistRecord, objects: readonly PlistValue[]) {
    this.#fields = fields;
    this.#objects = [...objects];
  }

  /** Returns null when the property list isn't a keyed archive. */
  static read(file: Uint8Array): KeyedArchive | null {
    const fields = readBinaryPlist(file);
    if (!isPlistRecord(fields) || fields.$archiver !== "NSKeyedArchiver" || !isPlistRecord(fields.$top)) {
      return null;
    }
    return Array.isArray(fields.$objects) ? new KeyedArchive(fields, fields.$objects) : null;
  }

  get objects(): readonly PlistValue[] {
    return this.#objects;
  }

  get root(): PlistValue | undefined {
    const { $top } = this.#fields;
    return isPlistRecord($top) ? $top.root : undefined;
  }

  /** Resolves a reference. Any other value is returned as it is. */
  dereference(value: PlistValue | undefined): PlistValue | undefined {
    return isUid(value) ? this.#objects[Number(value.UID)] : value;
  }

  objectAt(value: PlistValue | undefined, description: string): PlistRecord {
    const object = this.dereference(value);
    if (isPlistRecord(object)) return object;
    throw new Error(`The QLab schema template has an invalid ${description}.`);
  }

  className({ $class }: PlistRecord): string | null {
    const type = this.dereference($class);
    return isPlistRecord(type) && typeof type.$classname === "string" ? type.$classname : null;
  }

  addObject(object: PlistValue): PlistUid {
    this.#objects.push(object);
    return { UID: this.#objects.length - 1 };
  }

  addReal(value: number): PlistUid {
    if (!Number.isFinite(value)) throw new Error("QLab cue timing and style values must be finite numbers.");
    return this.addObject(new PlistReal(value));
  }

  /** Marks numbers as reals, because QLab expects reals there and reading has turned whole ones into integers. */
  markReals(paths: readonly NumberPath[]): void {
    for (const path of paths) {
      const [index, field] = typeof path === "number" ? [path] : path;
      const object = this.#objects[index];
      if (field === undefined) this.#objects[index] = realOf(object);
      else if (isPlistRecord(object)) this.#objects[index] = { ...object, [field]: realOf(object[field]) };
      else throw new Error("The reviewed QLab schema template has changed its real-number field layout.");
    }
  }

  write(root: PlistUid): Buffer {
    const $top = { ...this.objectAt(this.#fields.$top, "root array"), root };
    return serializeBinaryPlist({ ...this.#fields, $objects: this.#objects, $top });
  }
}

function realOf(value: PlistValue | undefined): PlistReal {
  if (typeof value === "number" && Number.isFinite(value)) return new PlistReal(value);
  throw new Error("The reviewed QLab schema template has changed a real-number field.");
}
