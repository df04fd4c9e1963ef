import { expect, test } from "vitest";
import { findPhraseStarts } from "./caption-phrases";

test.each([
  "グウェンドレン、|結婚してくれますか？",
  "ジャックは|グウェンドレンの|前にひざまずいている。",
  "お体の|具合が|許せば|お父さまが、|あなたに|知らせます。",
  "「近代教育の|理論は、|根本から|間違っています。」",
  "申し上げておきますが、|私の|持ち手です。",
  "你|能告诉我|联合国|在哪里吗？",
  "幸好|在英国，|教育|根本|不起|任何|作用。",
  "我|一直|認為|一個|想要|結婚的|男人",
])("splits no phrase in %s", (phrases) => {
  const text = phrases.replaceAll("|", "");
  const starts = findPhraseStarts(text);
  const pieces = [0, ...starts].map((start, index) => text.slice(start, starts[index]));
  expect(pieces.join("|")).toBe(phrases);
});
