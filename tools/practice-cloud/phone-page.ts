/*
 * Serves a page with one caption and the event stream that fills it. The page's script opens the
 * stream with the target, show and language of the page, and the stream registers a phone at that
 * channel, which then passes on each new text until the connection closes.
 */
import * as z from "zod";
import { type Endpoint, eventStream, page, Refusal, type ServiceRequest } from "./endpoint";
import type { ShowChannel } from "./show-channel";

const PhoneSchema = z.strictObject({
  /** Indexes of the control target and of the show that the phone follows. */
  target: z.coerce.number().int().min(0).default(0),
  show: z.coerce.number().int().min(0).default(0),
  language: z
    .string()
    .regex(/^[A-Za-z-]{2,35}$/)
    .optional(),
});

/** Endpoints for a simple page that shows the captions like an audience phone. */
export function phoneEndpoints(targets: readonly (readonly ShowChannel[])[]): readonly Endpoint[] {
  const read = (request: ServiceRequest) => {
    const { target, show, language } = request.query(PhoneSchema);
    const channel = targets[target]?.[show];
    if (!channel) throw new Refusal(404, "There is no such show here.");
    return { channel, target, show, language: language ?? channel.show.newest.languages[0] };
  };
  return [
    {
      name: "phone_page",
      method: "GET",
      path: "/phone",
      answer(request) {
        const { channel, target, show, language } = read(request);
        const { title, languages } = channel.show.newest;
        // The links keep the target and the show, so another language opens a new phone at the
        // same channel.
        const others = languages
          .map((name) => `<a href="?target=${target}&amp;show=${show}&amp;language=${name}">${name}</a>`)
          .join(" ");
        return page(
          title,
          `<p id="caption" lang="${language}" style="font-size:2rem;white-space:pre-line;unicode-bidi:plaintext"></p>
<p>${others}</p><script>
new EventSource("/phone/captions?target=${target}&show=${show}&language=${language}").onmessage = ({ data }) => {
  document.getElementById("caption").textContent = JSON.parse(data);
};
</script>`,
        );
      },
    },
    {
      name: "phone_captions",
      method: "GET",
      path: "/phone/captions",
      answer(request) {
        const { channel, language } = read(request);
        return eventStream((reply) => {
          // The channel calls back with the current text before openPhone returns, so a new page
          // needn't wait for the next cue. JSON turns line breaks within a caption into escapes,
          // since a raw one would end the data field of the event.
          const phone = channel.openPhone(language, (text) =>
            reply.write(`data: ${JSON.stringify(text)}\n\n`),
          );
          // Otherwise the channel would go on counting this viewer and writing to a closed reply.
          reply.on("close", () => channel.closePhone(phone));
        });
      },
    },
  ];
}
