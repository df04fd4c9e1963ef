import { type RefObject, useEffect, useRef, useState } from "react";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "../native-operator-options";

export type PhonePanelProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly options: Pick<NativeOperatorHostOptions, "bridge" | "runPhoneAction">;
};

/** Content of the panel: the links that the audience opens, or this station's connection to the phones. */
export type PhonePanelFace = "links" | "connection";

export type PhonePanelState = {
  /** Null while the panel is closed. */
  readonly face: PhonePanelFace | null;
  readonly toggleLinks: () => void;
  readonly showConnection: () => void;
  readonly close: () => void;
  /** The chip that shows the connection. It is far from the panel in the page, and opens it too. */
  readonly chip: RefObject<HTMLButtonElement | null>;
};

export function usePhonePanel({
  snapshot,
  selectedSurface,
}: Pick<NativeOperatorHostInput, "snapshot" | "selectedSurface">): PhonePanelState {
  const [face, setFace] = useState<PhonePanelFace | null>(null);
  const chip = useRef<HTMLButtonElement>(null);
  const isLive = snapshot.phase === "live";
  // biome-ignore lint/correctness/useExhaustiveDependencies: closes on every change of the surface
  useEffect(() => setFace(null), [selectedSurface]);
  useEffect(() => {
    if (isLive) setFace(null);
  }, [isLive]);
  return {
    face,
    toggleLinks: () => setFace(face === "links" ? null : "links"),
    showConnection: () => setFace("connection"),
    close: () => setFace(null),
    chip,
  };
}
