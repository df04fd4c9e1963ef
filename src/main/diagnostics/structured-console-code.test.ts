import { expect, test } from "vitest";
import { structuredConsoleCode } from "./structured-console-code";

test.each([
  ["[dodazezev-cache] restore stage=metadata_read code=ENOENT", "CACHE_METADATA_READ_ENOENT"],
  [
    "[dodazezev-cache] restore stage=keychain_decrypt code=secure_storage_unavailable",
    "CACHE_KEYCHAIN_DECRYPT_SECURE_STORAGE_UNAVAILABLE",
  ],
  ["[dodazezev-cache] restore stage=metadata_read code=E2BIG", "CACHE_METADATA_READ_FAILED"],
  ["[dodazezev-cache] restore failed code=unclassified", null],
  ["[dodazezev-package] DODAZEZEV_VERIFY kind=verification status=none", "PACKAGE_VERIFY_VERIFICATION"],
  [
    "[dodazezev-package] DODAZEZEV_LIST kind=transient status=503 stage=package_list transport=timeout",
    "PACKAGE_LIST_TRANSIENT_HTTP_503_PACKAGE_LIST_TIMEOUT",
  ],
  ["[dodazezev-package] DODAZEZEV_LIST kind=hamlet status=503", null],
  [
    "[dodazezev-control] request failed stage=lease_admission kind=transient status=503 transport=none",
    "DOZ_LEASE_LEASE_ADMISSION_TRANSIENT_HTTP_503",
  ],
  [
    "[dodazezev-control] request failed stage=publish kind=transient status=none transport=network",
    "DOZ_BACKGROUND_PUBLISH_TRANSIENT_NETWORK",
  ],
  ["[dodazezev-show] request failed stage=publish kind=transient status=none", null],
])("%s results in %s", (text, code) => {
  const [, area = ""] = /^\[dodazezev-([a-z]+)\]/.exec(text) ?? [];
  expect(structuredConsoleCode(area, text)).toBe(code && `DODAZEZEV_${code}`);
});
