import { useEffect, useRef } from "react";
import { announce } from "./announce";

/** Announces the text when it appears or changes. An empty text is silent. */
export function useAnnouncement(text: string): void {
  useEffect(() => {
    if (text) announce(text);
  }, [text]);
}

/** Announces the text when it changes, but not when the component appears with it. */
export function useAnnouncedChange(text: string): void {
  const last = useRef(text);
  useEffect(() => {
    if (text && text !== last.current) announce(text);
    last.current = text;
  }, [text]);
}
