/** The values that Apple's binary property lists can contain. */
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

/** Reference to an object in a keyed archive, by its index. */
export type PlistUid = { readonly UID: number | bigint };

/** Writes a number as a real even if it is whole. Reading returns both kinds as plain numbers. */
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
