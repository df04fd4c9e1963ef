type CueArrowProps = { readonly direction: "previous" | "next" };

/** Arrow of the step buttons. "Previous" points left in every language, like the arrow keys. */
export function CueArrow({ direction }: CueArrowProps) {
  return (
    <svg className="lnq-operator-cue-arrow" viewBox="0 0 24 24" aria-hidden="true">
      <path d={direction === "previous" ? "M15 5l-7 7 7 7" : "M9 5l7 7-7 7"} />
    </svg>
  );
}
