/**
 * Puts screenshots side by side, as on phones: `npx tsx tools/phone_collage.ts docs/gloops.webp hall.png
 * war.png`
 */
import { readFileSync, writeFileSync } from "node:fs";
import { chromium } from "playwright-core";
import { requireChromium } from "./chromium.mjs";

const [target, ...shots] = process.argv.slice(2);
const browser = await chromium.launch({ executablePath: requireChromium() });
try {
  const page = await browser.newPage();
  const images = shots.map((shot) => `data:image/png;base64,${readFileSync(shot, "base64")}`);
  const drawn = await page.evaluate(async (pictures) => {
    const width = 306;
    const height = 533;
    const gap = 18;
    const borderWidth = 7;
    const cornerRadius = 34;
    const canvas = document.createElement("canvas");
    canvas.width = pictures.length * (width + gap) - gap;
    canvas.height = height;
    const pen = canvas.getContext("2d") as CanvasRenderingContext2D;
    pen.imageSmoothingQuality = "high";
    for (const [index, source] of pictures.entries()) {
      const image = new Image();
      image.src = source;
      await image.decode();
      pen.save();
      pen.translate(index * (width + gap), 0);
      pen.fillStyle = "#4A2718";
      pen.beginPath();
      pen.roundRect(0, 0, width, height, cornerRadius);
      pen.fill();
      pen.beginPath();
      pen.roundRect(
        borderWidth,
        borderWidth,
        width - 2 * borderWidth,
        height - 2 * borderWidth,
        cornerRadius - borderWidth,
      );
      pen.clip();
      pen.drawImage(image, borderWidth, borderWidth, width - 2 * borderWidth, height - 2 * borderWidth);
      pen.restore();
    }
    return canvas.toDataURL("image/webp", 0.85).split(",")[1];
  }, images);
  writeFileSync(target, drawn, "base64");
} finally {
  await browser.close();
}
