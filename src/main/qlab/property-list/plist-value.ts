/** What Apple's binary property lists hold, in both directions. */
export type PlistValue =
  | readonly PlistValue[]
  | PlistRecord
  | PlistReal
  | Uint8Array
  | Date
  | string
  | number
  | bigint
  | boolean
  | null;

export type PlistRecord = { readonly [field: string]: PlistValue };

/** In a keyed archive: the place of an object in its list. */
export type PlistUid = { readonly UID: number | bigint };

/** Stays a real when it is whole. Read lists give integers and reals alike as plain numbers. */
export class PlistReal {
  constructor(readonly value: number) {}
}

export function isUid(value: PlistValue | undefined): value is PlistUid {
  if (!isFieldRecord(value)) return false;
  const isInteger = typeof value.UID === "bigint" || Number.isInteger(value.UID);
  return isInteger && Object.keys(value).length === 1;
}

/** A dictionary. */
export function isPlistRecord(value: PlistValue | undefined): value is PlistRecord {
  return isFieldRecord(value) && !isUid(value);
}

function isFieldRecord(value: PlistValue | undefined): value is PlistRecord {
  return (
    typeof value === "object" &&
    value !== null &&
    !Array.isArray(value) &&
    !(value instanceof Uint8Array || value instanceof Date || value instanceof PlistReal)
  );
}
