import * as z from "zod";
import { command, commandWith } from "./window-request";

export const MAX_PASSWORD_LENGTH = 512;

export const UnlockShowRequestSchema = z.strictObject({
  password: z.string().min(1).max(MAX_PASSWORD_LENGTH),
});

export const CopyAudienceUrlRequestSchema = z.strictObject({ url: z.url().max(2048) });

/** Requests to unlock the show and to connect to the audience's phones. */
export const PHONE_REQUESTS = {
  unlockShow: commandWith("access:unlock-show", "doz", UnlockShowRequestSchema, (password: string) => ({
    password,
  })),
  cancelUnlockShow: command("access:cancel-unlock-show", "doz"),
  connectPhoneControl: command("phone-control:connect", "doz"),
  recoverPhoneControl: command("phone-control:recover", "doz"),
  disconnectPhoneControl: command("phone-control:disconnect", "doz"),
  resyncPhoneControl: command("phone-control:resync", "doz"),
} as const;

/** Requests about the link that the audience opens on its phones. */
export const AUDIENCE_REQUESTS = {
  refreshAudienceUrl: command("audience:refresh-url", "other"),
  copyAudienceUrl: commandWith("audience:copy-url", "other", CopyAudienceUrlRequestSchema, (url: string) => ({
    url,
  })),
} as const;
