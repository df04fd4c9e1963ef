import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { type CloudOrigins, resolveDodazezevCloudOrigins } from "./cloud-origins";

/** A packaged program uses the service that it was built for. A developer may choose another one. */
export function resolveDodazezevRuntimeCloudOrigins(isPackaged: boolean): CloudOrigins {
  const { webBaseUrl, apiBaseUrl } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  if (isPackaged) return { webBaseUrl, apiBaseUrl };
  return resolveDodazezevCloudOrigins({
    webBaseUrl: process.env.NEXT_PUBLIC_APP_URL,
    apiBaseUrl: process.env.NEXT_PUBLIC_API_URL,
    allowLocalhost: true,
  });
}
