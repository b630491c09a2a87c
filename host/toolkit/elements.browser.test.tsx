/*
 * Draws toolkit elements in a real browser and checks what the browser makes of them: the
 * callbacks and natural size of pictures, then the measured boxes of texts. Elements to be
 * measured carry an `accessibilityLabel`, by which `labelled` finds them after drawing.
 */
import { draw, labelled } from "@testing/draw";
import { expect, test, vi } from "vitest";
import { files } from "../modules/files/files";
import { Image } from "./pictures/image";
import { Text } from "./text";
import { View } from "./view";

const dot = "<svg xmlns='http://www.w3.org/2000/svg' width='30' height='20'/>";

test("a picture can be a stored file, and a missing one draws nothing", async () => {
  await files.write("/temporary/dot.svg", new Blob([dot], { type: "image/svg+xml" }));
  const [loaded, failed] = [vi.fn(), vi.fn()];
  draw(
    <View>
      <Image src="/temporary/dot.svg" onLoad={loaded} />
      <Image src="/temporary/none.svg" onLoad={loaded} onError={failed} accessibilityLabel="gone" />
      <Image src="data:image/png;base64,AAAA" onLoad={loaded} onError={failed} accessibilityLabel="broken" />
    </View>,
  );
  // Pictures load asynchronously, so both expectations are tried again until they hold together.
  await vi.waitFor(() => {
    // All three pictures share `loaded`, so this exact list also shows that neither failing one
    // reports a load, not even for its substitute pixel.
    expect(loaded.mock.calls).toEqual([[{ width: 30, height: 20 }]]);
    expect(failed).toHaveBeenCalledTimes(2);
  });
  // one invisible pixel is shown instead of the browser's broken-picture mark
  expect((labelled("gone") as HTMLImageElement).naturalWidth).toBe(1);
  expect((labelled("broken") as HTMLImageElement).naturalWidth).toBe(1);
});

test("texts wrap at the end of their row and are cut after the given number of lines", () => {
  const long = "当归补血汤".repeat(20);
  // With a fixed line height, a box's height tells its number of lines: 3 lines give 60.
  const text = { lineHeight: 20 };
  draw(
    <View style={{ width: 200 }}>
      <View style={{ flexDirection: "row" }} accessibilityLabel="row">
        <View accessibilityLabel="cell">
          <Text style={text}>{long}</Text>
        </View>
      </View>
      <Text style={text} numberOfLines={1} accessibilityLabel="one line">
        {long}
      </Text>
      <View style={{ alignItems: "center" }}>
        <Text style={text} numberOfLines={1} accessibilityLabel="centred line">
          {long}
        </Text>
      </View>
      <Text style={text} numberOfLines={3} accessibilityLabel="three lines">
        {long}
      </Text>
      <Text style={text} numberOfLines={3} ellipsizeMode="clip" accessibilityLabel="three lines, clipped">
        {long}
      </Text>
    </View>,
  );
  expect(labelled("cell").offsetWidth).toBe(200);
  // Centring stops the stretching to full width, so here the long text itself must fill the 200
  // and go no further.
  expect(labelled("centred line").offsetWidth).toBe(200);
  // More than three lines: uncut, the text would exceed the 60 expected below.
  expect(labelled("row").offsetHeight).toBeGreaterThan(60);
  const heights = ["one line", "three lines", "three lines, clipped"].map((label) => labelled(label).offsetHeight);
  expect(heights).toEqual([20, 60, 60]);
});
