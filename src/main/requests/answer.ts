import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type * as z from "zod";
import { actionResult, type DodazezevActionResultSchema } from "../../common/contract/action-result";
import type { DeepReadonly } from "../../common/contract/deep-readonly";
import type { RequestTable, WindowRequest } from "../../common/contract/requests/window-request";
import type { Channel, RequestSender } from "../../shell/contract";
import type { DodazezevWindowManager } from "../windows/window-manager";

/**
 * What a handler returns. Fields with a default may be missing, because the page's bridge adds them. If the page
 * ignores the reply, the type is `unknown`.
 */
type Answered<Reply extends z.ZodType> =
  unknown extends z.input<Reply> ? unknown : DeepReadonly<z.input<Reply>>;
type ActionReply = typeof DodazezevActionResultSchema;

type Handle<Argument extends z.ZodType, Reply extends z.ZodType, Caller> = (
  record: DeepReadonly<z.output<Argument>>,
  caller: Caller,
) => Answered<Reply> | Promise<Answered<Reply>>;

interface Refusals<Reply extends z.ZodType> {
  /** The reply to a page that may not send the request, or to an invalid record. May throw instead. */
  readonly refuse: (reason: "sender" | "record") => Answered<Reply>;
  /** Called before the record is checked. Any result but null is the reply. */
  readonly hold?: () => Answered<Reply> | null;
}

/** Only a request that replies with an action result can do without refusals: it replies "invalid_request". */
type Handler<Request, Caller> =
  Request extends WindowRequest<infer Argument, infer Reply>
    ? Reply extends ActionReply
      ?
          | Handle<Argument, Reply, Caller>
          | ({ readonly handle: Handle<Argument, Reply, Caller> } & Partial<Refusals<Reply>>)
      : { readonly handle: Handle<Argument, Reply, Caller> } & Refusals<Reply>
    : never;

/**
 * Registers the handlers of a table of requests. A request without a handler doesn't compile. A handler runs
 * only for a page that may send its request, and only with a valid record.
 */
export type Answer<Caller> = <Requests extends RequestTable>(
  requests: Requests,
  handlers: { readonly [Name in keyof Requests]: Handler<Requests[Name], Caller> },
) => void;

export type AnswerController = Answer<RequestSender>;

/** A request from a projection window always concerns that window's own output. */
export type AnswerProjection = Answer<{
  readonly sender: RequestSender;
  readonly outputId: ProjectionOutputId;
}>;

export interface WindowAnswers {
  readonly answer: AnswerController;
  readonly answerProjection: AnswerProjection;
}

export function createWindowAnswers(
  channel: Pick<Channel, "handle">,
  windows: Pick<DodazezevWindowManager, "isTrustedSender" | "getProjectionOutputId">,
): WindowAnswers {
  return {
    answer: createAnswer(channel, (sender) =>
      windows.isTrustedSender(sender, "controller") ? sender : null,
    ),
    answerProjection: createAnswer(channel, (sender) => {
      const outputId = windows.getProjectionOutputId(sender);
      return outputId && { sender, outputId };
    }),
  };
}

/** Any handler, once the table's types have proven that it fits its request. */
type GuardedHandler<Caller> = Partial<Refusals<z.ZodType>> & {
  readonly handle: (record: unknown, caller: Caller) => unknown;
};

function createAnswer<Caller>(
  channel: Pick<Channel, "handle">,
  /** Returns null for a page that may not send these requests. */
  identify: (sender: RequestSender) => Caller | null,
): Answer<Caller> {
  const register = (
    { name, argument }: WindowRequest,
    { handle, hold, refuse = () => actionResult(false, "invalid_request") }: GuardedHandler<Caller>,
  ) =>
    channel.handle(name, (sender, sent) => {
      const caller = identify(sender);
      if (caller === null) return refuse("sender");
      const held = hold?.() ?? null;
      if (held !== null) return held;
      const record = argument.safeParse(sent);
      return record.success ? handle(record.data, caller) : refuse("record");
    });

  return (requests, handlers) => {
    for (const [key, request] of Object.entries(requests)) {
      const handler = handlers[key] as GuardedHandler<Caller> | GuardedHandler<Caller>["handle"];
      register(request, typeof handler === "function" ? { handle: handler } : handler);
    }
  };
}
