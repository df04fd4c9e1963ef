/*
 * Passes the console's language and translations down to its components through a React context.
 * The provider reduces the requested language to a supported locale, looks up the texts and
 * direction for it, and shares them with the host's callback for changing the language.
 */
import { createContext, type ReactNode, useContext, useMemo } from "react";
import { type DozCopy, getDozCopy } from "./doz-copy";
import {
  type DozLocale,
  type DozTextDirection,
  getDozTextDirection,
  normalizeDozCopyLocale,
} from "./doz-locale";

export type OperatorCopyContextValue = {
  readonly copy: DozCopy;
  readonly dir: DozTextDirection;
  readonly locale: DozLocale;
  readonly setLocale: (locale: DozLocale) => void;
};

export const OperatorCopyContext = createContext<OperatorCopyContextValue>({
  copy: getDozCopy("en"),
  dir: "ltr",
  locale: "en",
  // Without a provider, a request to change the language has no effect.
  setLocale: () => {},
});

type OperatorCopyProviderProps = {
  readonly children: ReactNode;
  readonly locale: string;
  readonly onLocaleChange: (locale: DozLocale) => void;
};

/** Provides the translations in the language of `locale` to the console components inside it. */
export function OperatorCopyProvider({
  children,
  locale: requestedLocale,
  onLocaleChange,
}: OperatorCopyProviderProps) {
  const locale = normalizeDozCopyLocale(requestedLocale);
  const copy = getDozCopy(locale);
  // A new value renders all consumers again. getDozCopy returns the same record for a locale, so
  // the value changes only with the locale or with onLocaleChange, which the host should therefore
  // keep stable.
  const value = useMemo(
    () => ({ copy, dir: getDozTextDirection(locale), locale, setLocale: onLocaleChange }),
    [copy, locale, onLocaleChange],
  );
  return <OperatorCopyContext value={value}>{children}</OperatorCopyContext>;
}

export function useDozCopy(): DozCopy {
  return useContext(OperatorCopyContext).copy;
}

/**
 * Calling setLocale only notifies the host; the language changes when the host passes a new
 * `locale`.
 */
export function useDozLocale(): OperatorCopyContextValue {
  return useContext(OperatorCopyContext);
}
