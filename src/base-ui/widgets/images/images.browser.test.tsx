import { View } from "@host";
import { draw, finger, labelled } from "@testing/draw";
import { goBack, tap, tapLabel } from "@testing/user";
import { useState } from "react";
import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { ImageUpdateView } from "./image-update-view";

const picture = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="60" height="80"><rect width="60" height="80" fill="${color}"/></svg>`)}`;

let owned: string[];

function Attachments({ count }: { count: number }) {
  const [images, setImages] = useState(() => ["teal", "orange", "purple"].slice(0, count).map(picture));
  owned = images;
  return (
    <View style={{ width: 130 }}>
      <ImageUpdateView
        ableUpdate
        imageList={images.map((url) => ({ url }))}
        onDelete={(index) => setImages(images.filter((_, other) => other !== index))}
        onUpdate={() => setImages([...images, picture("navy")])}
      />
    </View>
  );
}

const show = (count: number) => draw(<KIVNavigator initialRoute={{ page: <Attachments count={count} /> }} />);

async function answer(text: string) {
  await tap("删除");
  await expect.element(page.getByText("确认删除图片？")).toBeVisible();
  await tap(text);
}

beforeEach(() => {
  owned = [];
});

test("the gallery deletes a picture only after confirmation, then shows the next one", async () => {
  show(3);
  await tapLabel("图片2");
  await expect.element(page.getByText("2/3")).toBeVisible();
  await finger([300, 400], [60, 400]);
  await expect.element(page.getByText("3/3")).toBeVisible();
  await answer("取消");
  expect(owned).toHaveLength(3);
  await answer("确认");
  await expect.element(page.getByText("2/2")).toBeVisible();
  expect(owned).toEqual(["teal", "orange"].map(picture));
  await goBack();
  expect(KIVNavigator.getAllRoutes()).toHaveLength(1);
});

test("the gallery closes when its last picture is deleted", async () => {
  show(1);
  await tapLabel("图片1");
  await answer("确认");
  await expect.poll(() => KIVNavigator.getAllRoutes()).toHaveLength(1);
  expect(owned).toEqual([]);
});

test("an added picture is scrolled into view", async () => {
  show(3);
  labelled("添加图片").scrollIntoView();
  await tapLabel("添加图片");
  await expect.poll(() => labelled("添加图片").getBoundingClientRect().right).toBeCloseTo(130, 0);
  expect(owned).toHaveLength(4);
});
