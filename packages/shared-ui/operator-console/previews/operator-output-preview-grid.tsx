/*
 * Arranges the output cards by the layout that their number and shapes call for. Only the
 * "focused" layout offers a choice, and there the chosen card is moved to the front.
 */
import { useState } from "react";
import { type OperatorOutputPreview, OperatorOutputPreviewCard } from "./operator-output-preview-card";
import { resolveOperatorOutputPreviewLayout } from "./output-preview-layout";

type OperatorOutputPreviewGridProps = { readonly outputs: readonly OperatorOutputPreview[] };

/** Previews of the outputs. If there are three, the operator chooses which one is large. */
export function OperatorOutputPreviewGrid({ outputs }: OperatorOutputPreviewGridProps) {
  // Kept while the layout offers no choice, so an output that disappears and returns is selected
  // again.
  const [chosenId, setChosenId] = useState(outputs[0]?.id);
  const layout = resolveOperatorOutputPreviewLayout(outputs);
  const isChoice = layout === "focused";
  // Falls back to the first output if the chosen one is gone.
  const focused = isChoice ? (outputs.find(({ id }) => id === chosenId) ?? outputs[0]) : undefined;
  // The others keep their given order: choosing b from a, b, c gives b, a, c.
  const ordered = focused ? [focused, ...outputs.filter((output) => output !== focused)] : outputs;
  return (
    <div className="lnq-operator-output-previews" data-layout={layout}>
      {ordered.map((output) => (
        <OperatorOutputPreviewCard
          key={`${layout}:${output.id}`}
          output={output}
          focused={output === focused}
          interactive={isChoice}
          onFocus={() => setChosenId(output.id)}
        />
      ))}
    </div>
  );
}
