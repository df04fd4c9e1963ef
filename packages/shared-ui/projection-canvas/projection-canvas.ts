/** Elements of the canvas of one output. They are created once, and only their contents change. */
export type ProjectionCanvas = ReturnType<typeof createProjectionCanvas>;

/** Use `withIds` only on a page with a single canvas, because ids must be unique. */
export function createProjectionCanvas({ withIds = false } = {}) {
  // Children have to exist before their parent is built, so the code below works from the
  // innermost elements outwards. The order of the arguments becomes the order in the document.
  const part = (tag: "div" | "p", id: string, className: string, ...children: HTMLElement[]) => {
    const element = document.createElement(tag);
    if (withIds) element.id = id;
    element.className = className;
    element.append(...children);
    return element;
  };
  // Returns the element it gets, so that it can wrap a call of part. It keeps an element out of
  // view until a drawing needs it.
  const hidden = (element: HTMLElement) => {
    element.hidden = true;
    return element;
  };

  const testCardFrame = hidden(part("div", "test-card-frame", "projectionV1TestCardFrame"));
  const testCardCross = hidden(part("div", "test-card-cross", "projectionV1TestCardCross"));
  const testCardLabel = hidden(part("div", "test-card-label", "projectionV1TestCardLabel"));
  const testCardOutput = hidden(part("div", "test-card-output", "projectionV1TestCardOutputId"));
  const safeAreaGuide = hidden(part("div", "safe-area-guide", "projectionV1SafeAreaGuide"));

  const previousRole = part("p", "previous-role", "projectionV1Role projectionV1PreviousRole");
  const previousBeforeText = part("p", "previous-before-text", "projectionV1PreviousText projectionV1Text");
  const previousBefore = hidden(
    part("div", "previous-before", "projectionV1Previous", previousRole, previousBeforeText),
  );
  const role = part("p", "role", "projectionV1Role");
  const previousAfterText = part("p", "previous-after-text", "projectionV1PreviousText projectionV1Text");
  const previousAfter = hidden(
    part("div", "previous-after", "projectionV1Previous projectionV1PreviousSameRole", previousAfterText),
  );
  // viewportFit finds the texts to measure by this class and by the one of standby, so renaming
  // either here would drop its texts from the measurement.
  const text = part("p", "text", "projectionV1Text");
  const standby = hidden(part("p", "standby", "projectionV1Standby"));
  // The previous line has one place before the name and one after it, so a drawing switches
  // between them by hiding, without moving elements.
  const content = part(
    "div",
    "content",
    "projectionV1Content projectionV1AlignCenter",
    ...[previousBefore, role, previousAfter, text, standby],
  );
  // Drawing sets dir on the captions themselves. The names and the standby text have none, so they
  // inherit the direction that the browser derives from the text in here.
  content.dir = "auto";
  // The centre classes are only a start. Drawing replaces them by prefix: "bottom" swaps
  // projectionV1VCenter for projectionV1VBottom.
  const safe = part("div", "safe", "projectionV1Safe projectionV1VCenter", content);

  const canvas = part(
    "div",
    "canvas",
    "projectionV1Root",
    ...[testCardFrame, testCardCross, testCardLabel, testCardOutput, safeAreaGuide, safe],
  );
  return {
    canvas,
    testCardFrame,
    testCardCross,
    testCardLabel,
    testCardOutput,
    safeAreaGuide,
    safe,
    content,
    previousBefore,
    previousRole,
    previousBeforeText,
    role,
    previousAfter,
    previousAfterText,
    text,
    standby,
  };
}
