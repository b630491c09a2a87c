/*
 * Captures a drawn card to a file and examines the result pixel by pixel. The card holds a red
 * picture on a blue background, so a single pixel tells which part was copied. The second test
 * takes the picture's address away to make the capture fail.
 */
import { draw } from "@testing/draw";
import { createRef } from "react";
import { expect, test } from "vitest";
import { files } from "../../modules/files/files";
import type { CaptureHandle } from "../face";
import { CaptureView, Image, Text, View } from "../index";

const picture = () => {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="10" height="10"><path d="M0 0h10v10H0z" fill="#f00"/></svg>`;
  return URL.createObjectURL(new Blob([drawing], { type: "image/svg+xml" }));
};

/**
 * Answers only once the picture has loaded, since a capture before that would lack it. By then the
 * handle is set too.
 */
async function shareCard(address: string) {
  const handle = createRef<CaptureHandle>();
  await new Promise<void>((resolve) =>
    draw(
      // cards to share are drawn outside the window, where nobody sees them
      <View style={{ position: "absolute", left: -1000, top: -1000 }}>
        <CaptureView ref={handle} style={{ width: 100, height: 80, backgroundColor: "#0000ff" }}>
          <Image src={address} style={{ width: 50, height: 40 }} onLoad={() => resolve()} />
          <Text style={{ color: "#fff" }}>处方</Text>
        </CaptureView>
      </View>,
    ),
  );
  return handle.current!;
}

test("saves what the view shows, wherever it is", async () => {
  const card = await shareCard(picture());
  expect(await card.captureToFile("/temporary/card.png")).toBe(true);
  const shown = await createImageBitmap(await files.read("/temporary/card.png"));
  // The file has the screen's real pixels: with a ratio of 2, the card of 100 by 80 gives 200 by
  // 160.
  expect([shown.width, shown.height]).toEqual([100 * devicePixelRatio, 80 * devicePixelRatio]);
  const canvas = new OffscreenCanvas(shown.width, shown.height).getContext("2d")!;
  canvas.drawImage(shown, 0, 0);
  const colorAt = (x: number, y: number) => [
    ...canvas.getImageData(x * devicePixelRatio, y * devicePixelRatio, 1, 1).data,
  ];
  // The point 20, 20 lies in the picture of 50 by 40, and 80, 20 lies to the right of it on the
  // background. Both are above the text.
  expect(colorAt(20, 20)).toEqual([255, 0, 0, 255]);
  expect(colorAt(80, 20)).toEqual([0, 0, 255, 255]);
});

test("a card with a picture that can't be copied isn't saved", async () => {
  const address = picture();
  const card = await shareCard(address);
  // The picture is already loaded and stays visible, but its address can't be fetched any more.
  URL.revokeObjectURL(address);
  await expect(card.captureToFile("/temporary/lost.png")).rejects.toThrow();
  // The failure must come before anything is written, so that no incomplete file remains.
  expect(await files.exists("/temporary/lost.png")).toBe(false);
});
