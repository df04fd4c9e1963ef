// @vitest-environment happy-dom
import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { OperatorCopyProvider, useDozCopy, useDozLocale } from "./copy-provider";

/**
 * Prints the locale, the direction and one translated text, so that a single string shows all that
 * a component gets from the context.
 */
function Languages() {
  const { dir, locale } = useDozLocale();
  return `${locale} ${dir} ${useDozCopy().projectionV1.subtitleUpdates.regionLabel}`;
}

test("gives components the language of the nearest provider, and English without one", () => {
  const { container } = render(
    <>
      <Languages />,
      <OperatorCopyProvider locale="ar-EG" onLocaleChange={() => {}}>
        <Languages />
      </OperatorCopyProvider>
    </>,
  );
  // The first part comes from the context's default value. In the second, "ar-EG" has been reduced
  // to "ar".
  expect(container.textContent).toMatch(/^en ltr Subtitle updates,ar rtl /);
});
