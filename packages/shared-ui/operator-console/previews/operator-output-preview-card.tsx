/*
 * Shows one output as a card with its title, state, picture and notes. The picture's slot is
 * measured to find the largest frame of the source's shape, and the frame's size goes to the style
 * sheet as custom properties. In an interactive card a button lies over the content and reports
 * the selection to the parent, which holds it.
 */
import type { ReactNode } from "react";
import type { OperatorProjectionOutputPreview } from "../console-records";
import { customProperties } from "../custom-properties";
import { PartBoundary } from "../part-boundary";
import { useContainedFrameSize } from "./use-contained-frame-size";
import { useSteadyState } from "./use-steady-state";

/**
 * The part of an output that the card needs, with the picture passed in as ready-made content. The
 * card thus doesn't depend on how a projection is drawn.
 */
export type OperatorOutputPreview = Pick<
  OperatorProjectionOutputPreview,
  "title" | "metadata" | "state" | "stateTone" | "sourceWidth" | "sourceHeight" | "aspectRatio"
> & {
  readonly id: string;
  /** Content of the card's frame. */
  readonly content: ReactNode;
  /** Texts below the frame. */
  readonly notes?: readonly string[];
};

type OperatorOutputPreviewCardProps = {
  readonly output: OperatorOutputPreview;
  readonly focused: boolean;
  /** Whether the card can be selected. */
  readonly interactive: boolean;
  readonly onFocus: () => void;
};

const CARD = "lnq-operator-output-preview";

export function OperatorOutputPreviewCard({
  output,
  focused,
  interactive,
  onFocus,
}: OperatorOutputPreviewCardProps) {
  // Notes are optional, and their own text serves as their key below, so the notes of one card
  // must differ from each other.
  const { title, metadata, sourceWidth, sourceHeight, aspectRatio, content, notes = [] } = output;
  // Taken from the hook and not from the output, so that a short change of state doesn't flicker.
  // The tooltip and the tone use the same steadied values and so match the text.
  const { state, stateTone } = useSteadyState(output);
  // While there is no size, the frame falls back to the full width and an automatic height.
  const [slot, size] = useContainedFrameSize(sourceWidth / sourceHeight);
  return (
    <section className={CARD} data-focused={focused}>
      <header className={`${CARD}__head`}>
        <h3>{title}</h3>
        <p className={`${CARD}__metadata`}>{metadata}</p>
        <p className={`${CARD}__state`} data-tone={stateTone} title={state}>
          {state}
        </p>
      </header>
      <div
        ref={slot}
        className={`${CARD}__slot`}
        style={customProperties({
          "--frame-width": size ? `${size.width}px` : "100%",
          "--frame-height": size ? `${size.height}px` : "auto",
          "--frame-aspect-ratio": aspectRatio,
        })}
      >
        <div className={`${CARD}__frame`}>
          <PartBoundary>{content}</PartBoundary>
        </div>
      </div>
      {notes.length > 0 && (
        <p className={`${CARD}__notes`}>
          {notes.map((note) => (
            <span key={note}>{note}</span>
          ))}
        </p>
      )}
      {interactive && (
        <button
          type="button"
          className={`${CARD}__choice`}
          aria-label={title}
          aria-pressed={focused}
          // The button covers the state's own tooltip, which shows a long failure in full.
          title={stateTone === "danger" ? state : undefined}
          onClick={onFocus}
        />
      )}
    </section>
  );
}
