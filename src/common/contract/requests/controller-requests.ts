import { ACCOUNT_REQUESTS, CLOUD_REQUESTS } from "./cloud-requests";
import { AUDIENCE_REQUESTS, PHONE_REQUESTS } from "./phone-requests";
import { SETTINGS_FILE_REQUESTS, SETTINGS_PREVIEW_REQUESTS, SETTINGS_REQUESTS } from "./settings-requests";
import { LOCALE_REQUESTS, SHOW_REQUESTS } from "./show-requests";
import { UPDATE_REQUESTS } from "./update-requests";

/** All requests of the controller window except those about QLab. */
export const DODAZEZEV_IPC = Object.freeze({
  ...SHOW_REQUESTS,
  ...LOCALE_REQUESTS,
  ...SETTINGS_REQUESTS,
  ...SETTINGS_PREVIEW_REQUESTS,
  ...SETTINGS_FILE_REQUESTS,
  ...ACCOUNT_REQUESTS,
  ...CLOUD_REQUESTS,
  ...PHONE_REQUESTS,
  ...AUDIENCE_REQUESTS,
  ...UPDATE_REQUESTS,
});
