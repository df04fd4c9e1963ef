/*
 * Checks which notice the operator gets when QLab is armed, about to follow, unsupported on this
 * computer or not followed.
 */
import { expect, test } from "vitest";
import { qlabWorkspaceSnapshot } from "../../../../tests/builders/qlab-workspace-snapshot";
import { qlabNotice } from "./qlab-notice";

const leading = qlabWorkspaceSnapshot();
const waiting = { ...leading, input: { ...leading.input, armed: false } };

test.each([
  { name: "QLab leads", qlab: leading, notice: /^QLab is running the show/ },
  { name: "QLab will lead", qlab: waiting, notice: /^The App will follow/ },
  { name: "QLab cannot run here", qlab: { ...waiting, platformSupported: false }, notice: /^$/ },
  {
    name: "the operator leads",
    qlab: { ...waiting, input: { ...waiting.input, follow: false } },
    notice: /^$/,
  },
])("$name", ({ qlab, notice }) => {
  // A missing notice is null, which becomes an empty string here so that one pattern check fits
  // all cases.
  expect(qlabNotice(qlab, "en", true) ?? "").toMatch(notice);
  expect(qlabNotice(waiting, "en", false)).toBeNull();
});
