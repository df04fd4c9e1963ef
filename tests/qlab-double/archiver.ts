/*
 * Builds a keyed archive, which is a flat table of objects that refer to each other by position.
 * Each method that adds something returns its position as a UID, to be used in the fields of
 * objects added later. Parts are therefore added before what contains them, and `write` comes
 * last, with the UID of the outermost object.
 */
import type { NumberPath } from "../../src/main/qlab/native-drag/archive/keyed-archive";
import { PlistReal, type PlistUid, type PlistValue } from "../../src/main/qlab/property-list/plist-value";
import { serializeBinaryPlist } from "../../src/main/qlab/property-list/serialize-plist";

/** Archives objects like macOS when QLab saves or copies them. */
export class Archiver {
  /**
   * `$null` occupies position 0, so UID 0 means no object and the first one added gets UID 1.
   */
  readonly #objects: PlistValue[] = ["$null"];
  /** Positions of top-level real numbers. */
  readonly reals: NumberPath[] = [];

  add(object: PlistValue): PlistUid {
    // Before the push, the length equals the position that the object is about to get.
    if (object instanceof PlistReal) this.reals.push(this.#objects.length);
    return { UID: this.#objects.push(object) - 1 };
  }

  real(value: number): PlistUid {
    return this.add(new PlistReal(value));
  }

  instance(type: string, fields: Readonly<Record<string, PlistValue>>): PlistUid {
    // The inner call runs first, so the class precedes its instance: in a new archive they get
    // UIDs 1 and 2.
    return this.add({ $class: this.add({ $classname: type, $classes: [type, "NSObject"] }), ...fields });
  }

  list(items: readonly PlistValue[]): PlistUid {
    return this.instance("NSArray", { "NS.objects": items });
  }

  dictionary(fields: Readonly<Record<string, PlistValue>>): PlistUid {
    // Keys and values are matched by index, which works because `Object.keys` and `Object.values`
    // use the same order.
    const keys = Object.keys(fields).map((key) => this.add(key));
    return this.instance("NSDictionary", { "NS.keys": keys, "NS.objects": Object.values(fields) });
  }

  write(root: PlistUid): Buffer {
    const $version = 100_000;
    const $archiver = "NSKeyedArchiver";
    return serializeBinaryPlist({ $version, $archiver, $top: { root }, $objects: this.#objects });
  }
}
