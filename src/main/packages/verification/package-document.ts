import { ShowPackageVerificationError } from "./show-package-verification-error";

/** Parses a document of the package. The label is its path. */
export function parseJson(bytes: Uint8Array, label: string): unknown {
  try {
    return JSON.parse(new TextDecoder("utf-8", { fatal: true }).decode(bytes));
  } catch {
    throw new ShowPackageVerificationError("package_json_invalid", `${label} is not valid UTF-8 JSON.`);
  }
}
