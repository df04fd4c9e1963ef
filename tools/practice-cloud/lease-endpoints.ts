/*
 * Grants the lease with which a station controls the phones, and renews it. An admission passes
 * through the session, the show, the form of the request, the show's password and the package, in
 * this order, and only then is a lease created. The control protocol is chosen from the client's
 * offer, and it decides both whether the lease is tied to a content revision and which headers the
 * reply has. Renewal needs just the credential and the device that it was issued to.
 */
import {
  CONTROL_PROTOCOL_CAPABILITIES,
  type ControlProtocol,
  SUBTITLE_APPROVAL_CAPABILITY,
  selectControlProtocol,
} from "@lanternquill/runtime-client/control/control-protocol";
import * as z from "zod";
import type { Account } from "./account";
import { type Answer, type Endpoint, json, Refusal, type ServiceRequest } from "./endpoint";
import type { OperatorLeases } from "./operator-leases";
import type { PublishedShow } from "./published-show";
import type { ShowChannel } from "./show-channel";

const OfferSchema = z.strictObject({ controlProtocol: z.string(), capabilities: z.string() });
const DeviceIdSchema = z.string().regex(/^[\w.:-]{16,128}$/);

/**
 * Strict, like the newer form that extends it: a body with both `admissionId` and
 * `replaceExisting` fits the newer form, one with neither fits this one, and one with a single key
 * of the two fits none.
 */
const OldAdmissionSchema = z.strictObject({
  packageId: z.guid(),
  sourceRevisionId: z.string(),
  deviceId: DeviceIdSchema,
  password: z.string(),
});
const NewAdmissionSchema = OldAdmissionSchema.extend({
  admissionId: z.uuid(),
  replaceExisting: z.boolean(),
});
const RenewalSchema = z.strictObject({ deviceId: DeviceIdSchema, credential: z.string() });
const ScopeSchema = z.strictObject({ scope: z.string() });

interface LeaseServices {
  readonly shows: readonly PublishedShow[];
  readonly account: Account;
  readonly leases: OperatorLeases;
  /** Channels of the control target at the API's own address. */
  readonly channels: readonly ShowChannel[];
  /** Returns the addresses of all control targets. The first one is at the API's own address. */
  readonly targetsFrom: (apiOrigin: string) => readonly string[];
  /**
   * If true, admission ignores any offer in the query and refuses the fields that only the newer
   * form has.
   */
  readonly isOld: boolean;
  readonly now: () => number;
}

/** Endpoints that grant and renew the lease of the station that controls the phones. */
export function leaseEndpoints(services: LeaseServices): readonly Endpoint[] {
  const { leases } = services;
  return [
    {
      name: "lease_admission",
      method: "POST",
      path: "/api/shows/{jobId}/riduvedir-edovariru/operator-lease",
      answer: (request) => admit(request, services),
    },
    {
      name: "lease_renewal",
      method: "POST",
      path: "/control-channel/operator-lease/issue",
      answer(request) {
        const { scope } = request.query(ScopeSchema);
        const { deviceId, credential } = request.json(RenewalSchema);
        const claims = leases.require(credential, scope);
        // A valid credential isn't enough: the device in the body must be the one in the claims.
        if (claims.deviceId !== deviceId) throw new Refusal(403, "The lease belongs to another device.");
        return json({ scope, lease: leases.renew(claims) }, protocolHeaders(claims.binding ? 2 : 1));
      },
    },
  ];
}

/** Returns the headers that contain the lease's protocol version. */
export function protocolHeaders(protocol: ControlProtocol): Readonly<Record<string, string>> {
  // The first version is expressed by the absence of both headers.
  if (protocol === 1) return {};
  return {
    "x-control-protocol": "2",
    "x-control-capabilities": CONTROL_PROTOCOL_CAPABILITIES.join(","),
  };
}

function admit(request: ServiceRequest, services: LeaseServices): Answer {
  const { shows, account, leases, channels, targetsFrom, isOld, now } = services;
  account.requireSession(request);
  const show = shows.find(({ newest }) => newest.source.jobId === request.parameters.jobId);
  if (!show) throw new Refusal(404, "This account has no such show.");
  const offer = isOld ? null : request.query(OfferSchema);
  const admission = isOld
    ? readOldAdmission(request)
    : request.json(z.union([NewAdmissionSchema, OldAdmissionSchema]));
  const { packageId, sourceRevisionId, deviceId, password } = admission;
  // Only the password in the request is trimmed. A show whose password is null refuses every
  // admission.
  if (show.password === null || password.trim() !== show.password) {
    throw new Refusal(401, "Invalid DOZ credentials.");
  }
  const revision = show.revisionOf(packageId, sourceRevisionId);
  if (revision === null) throw new Refusal(400, "This is no package of the show.");
  // An old service passes an empty offer here, as it never read one.
  const selected = selectControlProtocol(offer ?? {}, [
    ...CONTROL_PROTOCOL_CAPABILITIES,
    SUBTITLE_APPROVAL_CAPABILITY,
  ]);
  // A selection without a `controlProtocol` falls back to version 1.
  const protocol = "controlProtocol" in selected ? selected.controlProtocol : 1;
  // The older form can't express a choice, so it counts as consent to replace: without the key the
  // first half is true. In the newer form the client's own value decides.
  const replaceExisting = !("replaceExisting" in admission) || admission.replaceExisting === true;
  // This is the first step that creates anything, so it has to stay behind all the refusals above.
  // Version 1 has no content revision, which null expresses.
  const lease = leases.admit(show, {
    deviceId,
    replaceExisting,
    contentRevision: protocol === 2 ? revision : null,
  });
  // Compares by identity, so the channels must have been made with the same show objects as
  // `shows`. Without a match the snapshot is null.
  const channel = channels.find((candidate) => candidate.show === show);
  // The admission's id is echoed only if the client sent one: spreading false adds no key.
  return json(
    {
      scope: show.scope,
      sourceRevisionId,
      targets: targetsFrom(request.url.origin),
      lease,
      cloudSnapshot: channel ? snapshotOf(channel, now()) : null,
      ...("admissionId" in admission && { admissionId: admission.admissionId }),
    },
    protocolHeaders(protocol),
  );
}

function readOldAdmission(request: ServiceRequest) {
  const names = ["admissionId", "replaceExisting"];
  // A loose schema reads the body first, so that the refusal can name each newer field that is
  // present. The strict schema below would otherwise refuse them with its general message. Reading
  // twice is possible because the request keeps its bytes.
  const unknown = Object.keys(request.json(z.looseObject({}))).filter((key) => names.includes(key));
  if (unknown.length > 0) {
    throw new Refusal(400, "It does not know admissions by their id.", {
      message: unknown.map((name) => `property ${name} should not exist`),
    });
  }
  return request.json(OldAdmissionSchema);
}

function snapshotOf({ state, operator }: ShowChannel, now: number) {
  const { index, lineId, isLive, isBlackedOut } = state;
  return {
    index,
    lineId,
    live: isLive,
    blackout: isBlackedOut,
    operatorLeaseGeneration: operator?.generation ?? null,
    timestamp: now,
  };
}
