import * as z from "zod";
import { CloudPackageRowSchema, UnavailableProjectSchema } from "../../../common/contract/cloud-packages";

/** What the service knows of one show package. It may learn to say more. */
export const CloudPackageSummarySchema = z.object({
  ...CloudPackageRowSchema.shape,
  /** On the API origin. */
  downloadPath: z.string().max(512),
});

export type CloudPackageSummary = z.infer<typeof CloudPackageSummarySchema>;

export const CloudPackageListSchema = z.strictObject({
  generatedAt: z.iso.datetime(),
  packages: z.array(CloudPackageSummarySchema).max(100),
  unavailableProjects: z.array(z.object(UnavailableProjectSchema.shape)).max(100).default([]),
});
