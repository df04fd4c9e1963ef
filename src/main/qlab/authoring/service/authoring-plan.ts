import type {
  QlabAuthoringChange,
  QlabAuthoringPrepareRequest,
  QlabAuthoringPreview,
} from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import type { QlabLocalExport } from "./local-export";

/** How long the operator may act on a preview. */
export const PLAN_TTL_MS = 120_000;

/** A preview that the operator was shown, and may carry out once. */
export type QlabAuthoringPlan = {
  readonly preview: QlabAuthoringPreview;
  readonly request: QlabAuthoringPrepareRequest;
  readonly sourcePackage: ImportedPackage;
  readonly localExport: QlabLocalExport;
  readonly initialReadback: QlabAuthoringTargetReadback;
  readonly changes: readonly QlabAuthoringChange[];
  phase: "idle" | "preflight" | "batch";
  cancelRequested: boolean;
};
