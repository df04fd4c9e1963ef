/**
 * The two versions of the protocol between a station (a desktop program) and the cloud that controls a show's phones.
 * Under version 2, a lease is bound to one deployment and one revision of the script, so that no command can refer to
 * a line of another revision.
 */
export type ControlProtocol = 1 | 2;

/** Version 2 requires all of these capabilities. */
export const CONTROL_PROTOCOL_CAPABILITIES = [
  "generation-ticket",
  "content-revision-commands",
  "in-place-content-update",
] as const;

/** A station with this capability may approve corrections of the script during a show. */
export const SUBTITLE_APPROVAL_CAPABILITY = "subtitle-approval-v1";

export interface ControlProtocolAnswer {
  readonly controlProtocol: ControlProtocol;
  readonly capabilities: readonly string[];
}

/** Adds the protocol version and the station's capabilities to a request's URL. */
export function offerControlProtocol(url: URL, optionalCapabilities: readonly string[] = []): void {
  url.searchParams.set("controlProtocol", "2");
  url.searchParams.set("capabilities", [...CONTROL_PROTOCOL_CAPABILITIES, ...optionalCapabilities].join(","));
}

export function readControlProtocolResponse(headers: Pick<Headers, "get">): ControlProtocolAnswer {
  const protocol = headers.get("x-control-protocol") ?? "1";
  if (protocol === "1") return { controlProtocol: 1, capabilities: [] };
  const named = (headers.get("x-control-capabilities") ?? "").split(",").map((name) => name.trim());
  if (protocol !== "2" || !CONTROL_PROTOCOL_CAPABILITIES.every((name) => named.includes(name))) {
    throw new Error("Invalid control protocol admission response.");
  }
  return { controlProtocol: 2, capabilities: CONTROL_PROTOCOL_CAPABILITIES };
}

export interface ControlProtocolOffer {
  readonly controlProtocol?: unknown;
  /** An array, or a text with the names separated by commas. */
  readonly capabilities?: unknown;
}

export interface ControlProtocolPolicy {
  readonly minimumProtocol: ControlProtocol;
  readonly supportDays: number;
  readonly supportedMinorReleases: number;
  readonly noticeDays: number;
}

export const DEFAULT_CONTROL_PROTOCOL_POLICY: ControlProtocolPolicy = {
  minimumProtocol: 1,
  supportDays: 90,
  supportedMinorReleases: 2,
  noticeDays: 30,
};

interface AppUpdateRequired {
  readonly code: "app_update_required";
  readonly minimumControlProtocol: 2;
}

/** Used by the service to answer a station's offer. */
export function selectControlProtocol(
  offer: ControlProtocolOffer,
  available: readonly string[],
  { minimumProtocol }: Pick<ControlProtocolPolicy, "minimumProtocol"> = DEFAULT_CONTROL_PROTOCOL_POLICY,
): ControlProtocolAnswer | AppUpdateRequired {
  const offered = offeredCapabilities(offer);
  const shared = available.filter((name) => offered.includes(name));
  const isRequested = offer.controlProtocol === 2 || offer.controlProtocol === "2";
  if (isRequested && CONTROL_PROTOCOL_CAPABILITIES.every((name) => shared.includes(name))) {
    return { controlProtocol: 2, capabilities: shared };
  }
  return minimumProtocol === 2
    ? { code: "app_update_required", minimumControlProtocol: 2 }
    : { controlProtocol: 1, capabilities: [] };
}

function offeredCapabilities({ capabilities }: ControlProtocolOffer): readonly unknown[] {
  if (typeof capabilities === "string") return capabilities.split(",");
  return Array.isArray(capabilities) ? capabilities : [];
}
