import type * as z from "zod";
import type { DeepReadonly } from "../common/contract/deep-readonly";
import type { BridgeMethods, WindowPush, WindowRequest } from "../common/contract/requests/window-request";
import type { PageChannel } from "./page-channel";

/** A page channel that validates everything it sends and receives. */
export interface CheckedChannel {
  /** Sends a request. Rejects without sending it if the record is invalid. */
  ask<Argument extends z.ZodType, Reply extends z.ZodType>(
    request: WindowRequest<Argument, Reply>,
    record: DeepReadonly<z.input<Argument>>,
  ): Promise<DeepReadonly<z.output<Reply>>>;
  /** Creates a method for each request that can build its record from arguments. */
  methodsFor<Requests extends Readonly<Record<string, WindowRequest>>>(
    requests: Requests,
  ): BridgeMethods<Requests>;
  /** Listens to a push. Payloads that don't match the schema are ignored. */
  subscribe<Payload extends z.ZodType>(
    push: WindowPush<Payload>,
    listener: (payload: DeepReadonly<z.output<Payload>>) => void,
  ): () => void;
}

export function createCheckedChannel(channel: PageChannel): CheckedChannel {
  const send = async ({ name, argument, reply }: WindowRequest, record: unknown) =>
    reply.parse(await channel.invoke(name, argument.parse(record)));
  return {
    ask: send as CheckedChannel["ask"],
    methodsFor: <Requests extends Readonly<Record<string, WindowRequest>>>(requests: Requests) =>
      Object.fromEntries(
        Object.entries(requests).flatMap(([name, request]) =>
          isCallable(request)
            ? [[name, async (...parameters: unknown[]) => send(request, request.record(...parameters))]]
            : [],
        ),
      ) as BridgeMethods<Requests>,
    subscribe: ({ name, payload }, listener) => {
      // A listener that was called earlier for the same push may have ended this subscription.
      let isSubscribed = true;
      const unsubscribe = channel.on(name, (pushed) => {
        const checked = payload.safeParse(pushed);
        if (checked.success && isSubscribed) listener(checked.data as Parameters<typeof listener>[0]);
      });
      return () => {
        isSubscribed = false;
        unsubscribe();
      };
    },
  };
}

function isCallable(
  request: WindowRequest,
): request is WindowRequest & { readonly record: (...parameters: unknown[]) => unknown } {
  return "record" in request;
}
