import type * as z from "zod";
import type { DeepReadonly } from "../common/contract/deep-readonly";
import type { BridgeMethods, WindowPush, WindowRequest } from "../common/contract/requests/window-request";
import type { PageChannel } from "./page-channel";

/** The channel as the bridges use it: nothing leaves or reaches the page unchecked. */
export interface CheckedChannel {
  /** An invalid record rejects, and nothing is sent. */
  ask<Argument extends z.ZodType, Reply extends z.ZodType>(
    request: WindowRequest<Argument, Reply>,
    record: DeepReadonly<z.input<Argument>>,
  ): Promise<DeepReadonly<z.output<Reply>>>;
  /** One method for each request that knows how to make its record. */
  methodsFor<Requests extends Readonly<Record<string, WindowRequest>>>(
    requests: Requests,
  ): BridgeMethods<Requests>;
  /** A push that its schema refuses is dropped: the page keeps what it has. */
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
      // Another listener may end this one while a push is on its way to both.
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
