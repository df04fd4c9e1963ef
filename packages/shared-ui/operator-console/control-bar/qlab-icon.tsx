/**
 * Draws the letter Q as a decorative icon, hidden from screen readers.
 */
type QlabIconProps = { readonly active: boolean };

export function QlabIcon({ active }: QlabIconProps) {
  return (
    <span
      className={`lnq-operator-qlab-icon${active ? " lnq-operator-qlab-icon--active" : ""}`}
      aria-hidden="true"
    >
      Q
    </span>
  );
}
