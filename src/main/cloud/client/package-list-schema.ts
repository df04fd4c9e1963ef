import * as z from "zod";
import { CloudPackageRowSchema, UnavailableProjectSchema } from "../../../common/contract/cloud-packages";

/** A show package, as the service lists it. Later services may add fields. */
export const CloudPackageSummarySchema = z.object({
  ...CloudPackageRowSchema.shape,
  /** Path on the API's origin. */
  downloadPath: z.string().max(512),
});

export type CloudPackageSummary = z.infer<typeof CloudPackageSummarySchema>;

export const CloudPackageListSchema = z.strictObject({
  generatedAt: z.iso.datetime(),
  packages: z.array(CloudPackageSummarySchema).max(100),
  unavailableProjects: z.array(z.object(UnavailableProjectSchema.shape)).max(100).default([]),
});
