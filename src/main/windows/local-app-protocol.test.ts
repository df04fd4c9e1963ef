import { mkdir, writeFile } from "node:fs/promises";
import path from "node:path";
import { beforeAll, expect, test } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { answerLocalAppRequest } from "./local-app-protocol";

const folder = temporaryFolder();
beforeAll(async () => {
  await mkdir(path.join(folder, "controller"));
  await writeFile(path.join(folder, "controller", "index.html"), "<!doctype html>");
  await writeFile(path.join(folder, "controller", "index.js"), "run();");
  await mkdir(path.join(folder, "languages"));
  await writeFile(path.join(folder, "languages", "de.js"), "sprich();");
});

const answer = (file: string) => answerLocalAppRequest(`lanternquill-app://app/${file}`, folder, "de");

test("serves pages with a security policy, and all files without caching or type sniffing", async () => {
  const html = await answer("controller/index.html");
  expect(html).toMatchObject({ status: 200, body: Buffer.from("<!doctype html>") });
  expect(html.headers["content-security-policy"]).toMatch(/^default-src 'none'; .*img-src 'self' data:$/);
  expect((await answer("controller/index.js")).headers).toEqual({
    "cache-control": "no-store",
    "content-type": "text/javascript; charset=utf-8",
    "x-content-type-options": "nosniff",
  });
});

test("sets the chosen language on every page", async () => {
  expect(await answer("languages/chosen.js")).toMatchObject({ status: 200, body: Buffer.from("sprich();") });
});

test.each(["controller/secret.txt", "projection/index.html"])("does not serve %s", async (file) => {
  expect(await answer(file)).toEqual({
    status: 404,
    headers: { "content-type": "text/plain; charset=utf-8" },
    body: "Not found",
  });
});
