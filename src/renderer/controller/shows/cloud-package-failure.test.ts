/*
 * Pins the text shown for failed cloud requests, including the order in which the causes are
 * considered. Each row changes a few fields of one basic failure and matches the message, in some
 * rows with its line of details.
 */
import { expect, test } from "vitest";
import { preparedShow, type SnapshotChange } from "../prepared-show.test-data";
import { presentCloudPackageFailure } from "./cloud-package-failure";

type Failure = NonNullable<NonNullable<SnapshotChange["cloudPackages"]>["failure"]>;

/**
 * Without changes this is a list request that got no HTTP answer. A row states only the fields
 * that matter to its case.
 */
const failure = (change: Partial<Failure>): Failure => ({
  operation: "list",
  kind: "transient",
  httpStatus: null,
  invalidFields: [],
  ...change,
});

// Several rows fit more than one rule: status 403 with `invalid_response` must give the access
// message, not the one about unreadable data.
test.each<{ change: Partial<Failure>; text: RegExp }>([
  {
    change: { kind: "invalid_credential", httpStatus: 401 },
    text: /^Session expired\..*\n.*LIST · HTTP 401$/,
  },
  { change: { kind: "invalid_response", httpStatus: 403 }, text: /cannot access projects/ },
  { change: { httpStatus: 503 }, text: /service is unavailable.*\nDODAZEZEV_LIST · HTTP 503$/ },
  {
    change: { kind: "invalid_response", invalidFields: ["packages.jobId", "generatedAt"] },
    text: /cannot read.*\nDODAZEZEV_LIST · invalid_response · packages\.jobId, generatedAt$/,
  },
  { change: { operation: "download" }, text: /could not reach.*\nDODAZEZEV_DOWNLOAD · transient$/ },
  { change: { operation: "offline_admission", httpStatus: 400 }, text: /password is not set up/ },
  { change: { operation: "offline_admission", httpStatus: 503 }, text: /Offline access could not/ },
  { change: { operation: "verify", kind: "verification" }, text: /was rejected/ },
  { change: { operation: "verify", kind: "wrong_date" }, text: /^Check this computer's date and time/ },
  { change: { operation: "verify", kind: "local_storage" }, text: /^Settings could not be saved/ },
  { change: { operation: "cache", kind: "local_storage" }, text: /could not make the downloaded show ready/ },
  { change: { operation: "activate" }, text: /action could not be completed/ },
])("the message for $change is $text", ({ change, text }) => {
  // A blocked show keeps the note about a ready show out of the first line, which leaves the
  // message alone there.
  const snapshot = preparedShow({ localStatus: "blocked", cloudPackages: { failure: failure(change) } });
  expect(presentCloudPackageFailure(snapshot)).toMatch(text);
});

test("the message names a show that is still ready", () => {
  const change = { cloudPackages: { failure: failure({}) }, package: { showName: "Macbeth" } };
  expect(presentCloudPackageFailure(preparedShow(change))).toContain("Macbeth\u2069 — Ready on this PC.\n");
  expect(presentCloudPackageFailure(preparedShow())).toMatch(/Your synced show is still available/);
});
