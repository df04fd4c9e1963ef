/*
 * Answers the requests that activate, use and give up an operator lease at one control target, and
 * the request that opens its event stream. Each request names a show by its scope, which is
 * resolved to one of the given channels. Activation and release take the credential from the body,
 * whereas commands and streams take it from a header and let the channel check it. The channels do
 * the actual work and hold the state between requests.
 */
import * as z from "zod";
import { CommandSchema } from "./commands";
import { type Endpoint, eventStream, json, Refusal, type ServiceRequest } from "./endpoint";
import { protocolHeaders } from "./lease-endpoints";
import type { OperatorLeases } from "./operator-leases";
import type { ShowChannel } from "./show-channel";
import type { SignedTokens } from "./signed-tokens";

const ScopeSchema = z.strictObject({ scope: z.string() });
const CredentialSchema = z.strictObject({ credential: z.string() });
/**
 * Values of a query arrive as text. A `runtimeVersion` of "12" becomes the number 12, while "0"
 * and "012" are refused.
 */
const StreamSchema = z.strictObject({
  scope: z.string(),
  role: z.literal("viewer"),
  deviceId: z.string().regex(/^[\w.:-]{16,128}$/),
  runtimeVersion: z
    .string()
    .regex(/^[1-9]\d*$/)
    .transform(Number)
    .optional(),
});

interface ControlTargetOptions {
  readonly channels: readonly ShowChannel[];
  readonly leases: OperatorLeases;
  readonly tokens: SignedTokens;
}

/** Endpoints of one control target, through which the phones follow a show. */
export function controlTargetEndpoints({
  channels,
  leases,
  tokens,
}: ControlTargetOptions): readonly Endpoint[] {
  const channelOf = (scope: string): ShowChannel => {
    const channel = channels.find(({ show }) => show.scope === scope);
    if (!channel) throw new Refusal(404, "There is no such show here.");
    return channel;
  };
  return [
    {
      name: "lease_activation",
      method: "POST",
      path: "/control-channel/operator-lease/activate",
      answer(request) {
        const { scope } = request.query(ScopeSchema);
        // Both scope and credential go into this check, and only the claims that it returns reach
        // the channel.
        const claims = leases.require(request.json(CredentialSchema).credential, scope);
        channelOf(scope).activate(claims);
        const { leaseId, generation, binding } = claims;
        const expiresAt = new Date(claims.expiresAtMs).toISOString();
        // A null `binding` spreads to nothing, so the reply then has just the four common fields
        // and no protocol headers.
        return json(
          { status: "active", leaseId, generation, expiresAt, ...binding },
          protocolHeaders(binding ? 2 : 1),
        );
      },
    },
    {
      name: "lease_release",
      method: "POST",
      path: "/control-channel/operator-lease/release",
      answer(request) {
        const { scope } = request.query(ScopeSchema);
        const claims = tokens.read("lease", request.json(CredentialSchema).credential);
        // The optional access covers two cases at once: an unreadable credential gives undefined,
        // which differs from every scope, and a credential of another show gives a different
        // scope.
        if (claims?.scope !== scope) throw new Refusal(401, "This credential is not valid.");
        leases.release(claims);
        // The lease is given up before the channel is asked, so it is released even if the reply
        // says "not_owner".
        return json({ status: channelOf(scope).release(claims) ? "released" : "not_owner" });
      },
    },
    {
      name: "command",
      method: "POST",
      path: "/control-channel",
      answer(request) {
        // The operator is checked before the body is parsed, so a sender without a lease learns
        // nothing about the form of its command.
        const { channel, claims } = requireOperator(request, request.query(ScopeSchema).scope);
        const command = request.json(CommandSchema);
        channel.carryOut(command, claims);
        const { commandId, publishSequence } = command;
        return json({
          status: "accepted",
          acknowledged: { commandId, generation: claims.generation, publishSequence },
        });
      },
    },
    {
      name: "event_stream",
      method: "GET",
      path: "/control-channel",
      answer(request) {
        // The comparison is exact: a longer Accept header that merely includes this type is
        // refused.
        request.header("Accept", "text/event-stream");
        const { scope, deviceId, runtimeVersion = null } = request.query(StreamSchema);
        const { channel, claims } = requireOperator(request, scope);
        if (claims.deviceId !== deviceId) throw new Refusal(400, "The lease belongs to another device.");
        // Either both are null or neither is. A lease without a binding and a `runtimeVersion` of
        // 3 compare as true and false, and are refused.
        if ((claims.binding === null) !== (runtimeVersion === null)) {
          throw new Refusal(400, "The runtime version does not fit the control protocol of the lease.");
        }
        return eventStream((reply) => channel.follow(reply, runtimeVersion));
      },
    },
  ];

  function requireOperator(request: ServiceRequest, scope: string) {
    const channel = channelOf(scope);
    const claims = channel.requireOperator(request.header("X-Control-Channel-Operator-Lease"));
    return { channel, claims };
  }
}
