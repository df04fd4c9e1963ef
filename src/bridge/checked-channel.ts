import { type DodazezevActionResult, DodazezevActionResultSchema } from "../common/contract/action-result";
import type { PageChannel } from "./page-channel";

/** What the bridges need of a schema. */
interface Schema<Record> {
  parse(value: unknown): Record;
  safeParse(value: unknown): { success: true; data: Record } | { success: false };
}

/** The channel as the bridges use it: nothing leaves or reaches the page unchecked. */
export interface CheckedChannel {
  /** A request without a record. */
  ask<Reply>(name: string, reply: Schema<Reply>): Promise<Reply>;
  /** An invalid record rejects, and nothing is sent. */
  askWith<Reply>(
    name: string,
    request: Schema<unknown>,
    record: unknown,
    reply: Schema<Reply>,
  ): Promise<Reply>;
  act(name: string): Promise<DodazezevActionResult>;
  actWith(name: string, request: Schema<unknown>, record: unknown): Promise<DodazezevActionResult>;
  /** A push that its schema refuses is dropped: the page keeps what it has. */
  subscribe<Payload>(name: string, push: Schema<Payload>, listener: (payload: Payload) => void): () => void;
}

export function createCheckedChannel(channel: PageChannel): CheckedChannel {
  const ask: CheckedChannel["ask"] = async (name, reply) => reply.parse(await channel.invoke(name));
  const askWith: CheckedChannel["askWith"] = async (name, request, record, reply) =>
    reply.parse(await channel.invoke(name, request.parse(record)));
  return {
    ask,
    askWith,
    act: (name) => ask(name, DodazezevActionResultSchema),
    actWith: (name, request, record) => askWith(name, request, record, DodazezevActionResultSchema),
    subscribe: (name, push, listener) =>
      channel.on(name, (payload) => {
        const checked = push.safeParse(payload);
        if (checked.success) listener(checked.data);
      }),
  };
}
