import { ShowPackageVerificationError } from "./show-package-verification-error";

/** A real manifest has about 2,000. */
const MAX_UNSIGNED_LISTS_AND_OBJECTS = 100_000;

const [QUOTE, BACKSLASH, LIST, OBJECT] = Buffer.from('"\\[{');

/** Parses a document of the package. `label` is its path. */
export function parseJson(bytes: Uint8Array, label: string): unknown {
  try {
    return JSON.parse(new TextDecoder("utf-8", { fatal: true }).decode(bytes));
  } catch (cause) {
    throw new ShowPackageVerificationError("package_json_invalid", `${label} is not valid UTF-8 JSON.`, {
      cause,
    });
  }
}

/**
 * Parses a document before its signature is checked, so anybody may have written it. Limits its lists and objects,
 * because millions of them would take the parser ten seconds and half a gigabyte.
 */
export function parseUnsignedJson(bytes: Uint8Array, label: string): unknown {
  if (countListsAndObjects(bytes) > MAX_UNSIGNED_LISTS_AND_OBJECTS) {
    throw new ShowPackageVerificationError("package_contract_invalid", `${label} holds too many values.`);
  }
  return parseJson(bytes, label);
}

function countListsAndObjects(json: Uint8Array): number {
  let count = 0;
  let isInText = false;
  for (let index = 0; index < json.length; index += 1) {
    const byte = json[index];
    if (byte === QUOTE) isInText = !isInText;
    else if (isInText && byte === BACKSLASH) index += 1;
    else if (!isInText && (byte === LIST || byte === OBJECT)) count += 1;
  }
  return count;
}
