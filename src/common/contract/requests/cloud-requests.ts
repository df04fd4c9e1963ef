import { UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { DodazezevActionResultSchema } from "../action-result";
import { command, commandWith, type WindowRequest } from "./window-request";

/** Downloads a package, or activates one that is already waiting. */
export const DownloadCloudPackageRequestSchema = z.strictObject({
  jobId: UuidSchema,
  requireFullSync: z.boolean().default(false),
  /** Id of a subtitle update that should be applied to the live show. */
  pendingId: UuidSchema.optional(),
});

export const OpenCloudWorkspaceRequestSchema = z.union([
  z.strictObject({ jobId: UuidSchema, destination: z.literal("editor") }),
  z.strictObject({ projectId: UuidSchema, destination: z.literal("deployment") }),
  z.strictObject({ destination: z.literal("dashboard") }),
]);

export type OpenCloudWorkspaceRequest = Readonly<z.infer<typeof OpenCloudWorkspaceRequestSchema>>;

export const ACCOUNT_REQUESTS = {
  signIn: command("account:sign-in", "login"),
  cancelSignIn: command("account:cancel-sign-in", "login"),
  signOut: command("account:sign-out", "login"),
} as const;

/** Requests about the account's shows. */
export const CLOUD_REQUESTS = {
  refreshCloudPackages: command("cloud:refresh-packages", "sync"),
  downloadCloudPackage: commandWith(
    "cloud:download-package",
    "sync",
    DownloadCloudPackageRequestSchema,
    (jobId: string, requireFullSync?: boolean) => ({ jobId, requireFullSync }),
  ),
  cancelCloudDownload: command("cloud:cancel-download", "sync"),
  activatePendingCloudPackage: commandWith(
    "cloud:activate-pending-package",
    "sync",
    DownloadCloudPackageRequestSchema,
    (jobId: string, pendingId?: string) => ({ jobId, ...(pendingId !== undefined && { pendingId }) }),
  ),
  /** Has no `record`, because three methods of the bridge send it. */
  openCloudWorkspace: {
    name: "cloud:open-workspace",
    area: "cloud",
    argument: OpenCloudWorkspaceRequestSchema,
    reply: DodazezevActionResultSchema,
  } satisfies WindowRequest,
} as const;
