// Emblems of our own, each drawn in a circle of radius 1 around the origin, in two colours.

type Paint = (g: CanvasRenderingContext2D, ink: string, paper: string) => void;

const TURN = 2 * Math.PI;

function shape(g: CanvasRenderingContext2D, color: string, ...points: [number, number][]): void {
  g.fillStyle = color;
  g.beginPath();
  for (const [x, y] of points) g.lineTo(x, y);
  g.closePath();
  g.fill();
}

function oval(g: CanvasRenderingContext2D, color: string, x: number, y: number, rx: number, ry = rx, turn = 0): void {
  g.fillStyle = color;
  g.beginPath();
  g.ellipse(x, y, rx, ry, turn, 0, TURN);
  g.fill();
}

function block(g: CanvasRenderingContext2D, color: string, x: number, y: number, w: number, h: number, r = 0): void {
  g.fillStyle = color;
  g.beginPath();
  g.roundRect(x, y, w, h, r);
  g.fill();
}

function paw(g: CanvasRenderingContext2D, ink: string): void {
  oval(g, ink, 0, 0.36, 0.52, 0.44);
  for (const [x, y, turn] of [[-0.72, -0.08, -0.4], [-0.28, -0.52, -0.12], [0.28, -0.52, 0.12], [0.72, -0.08, 0.4]] as const) {
    oval(g, ink, x, y, 0.2, 0.28, turn);
  }
}

export const EMBLEMS: Record<string, Paint> = {
  cat(g, ink, paper) {
    shape(g, ink, [-0.9, -0.95], [-0.2, -0.5], [0.2, -0.5], [0.9, -0.95], [0.92, 0.25], [0.5, 0.8], [-0.5, 0.8], [-0.92, 0.25]);
    for (const side of [-1, 1]) {
      shape(g, paper, [side * 0.18, 0.16], [side * 0.66, -0.14], [side * 0.6, 0.22], [side * 0.36, 0.3]);
    }
    shape(g, paper, [-0.13, 0.42], [0.13, 0.42], [0, 0.56]);
  },
  candles(g, ink, paper) {
    for (const [x, top, height] of [[-0.72, 0.1, 0.6], [-0.24, -0.3, 0.7], [0.24, -0.12, 0.5], [0.72, -0.75, 0.9]] as const) {
      block(g, ink, x - 0.035, top - 0.2, 0.07, height + 0.4);
      block(g, x === 0.24 ? paper : ink, x - 0.17, top, 0.34, height, 0.05);
      if (x === 0.24) {
        g.strokeStyle = ink;
        g.lineWidth = 0.07;
        g.strokeRect(x - 0.14, top, 0.28, height);
      }
    }
  },
  sunrise(g, ink, paper) {
    for (let k = 0; k <= 6; k++) {
      const a = Math.PI + (k * Math.PI) / 6;
      g.strokeStyle = ink;
      g.lineWidth = 0.15;
      g.beginPath();
      g.moveTo(0.62 * Math.cos(a), 0.35 + 0.62 * Math.sin(a));
      g.lineTo(Math.cos(a), 0.35 + Math.sin(a));
      g.stroke();
    }
    g.fillStyle = ink;
    g.beginPath();
    g.arc(0, 0.35, 0.46, Math.PI, TURN);
    g.fill();
    block(g, ink, -1, 0.46, 2, 0.14);
    block(g, ink, -0.7, 0.7, 1.4, 0.14);
    block(g, paper, -0.2, 0.46, 0.4, 0.05);
  },
  orbit(g, ink, paper) {
    oval(g, ink, 0, 0, 0.56);
    for (const [color, width] of [[paper, 0.34], [ink, 0.15]] as const) {
      g.strokeStyle = color;
      g.lineWidth = width;
      g.beginPath();
      g.ellipse(0, 0, 1, 0.32, -0.45, -0.35, Math.PI + 0.35);
      g.stroke();
    }
    oval(g, ink, 0.78, -0.66, 0.15);
  },
  coins(g, ink, paper) {
    for (const [x, count] of [[-0.45, 3], [0.45, 5]] as const) {
      for (let k = 0; k < count; k++) {
        const y = 0.68 - k * 0.31;
        oval(g, paper, x, y + 0.1, 0.5, 0.2);
        oval(g, ink, x, y + 0.06, 0.46, 0.17);
        oval(g, ink, x, y - 0.02, 0.46, 0.17);
      }
      oval(g, paper, x, 0.66 - (count - 1) * 0.31, 0.26, 0.08);
    }
  },
  paw: (g, ink) => paw(g, ink),
  bone(g, ink) {
    g.rotate(-0.6);
    block(g, ink, -0.6, -0.18, 1.2, 0.36);
    for (const x of [-0.7, 0.7]) for (const y of [-0.22, 0.22]) oval(g, ink, x, y, 0.27);
  },
  gate(g, ink) {
    shape(g, ink, [-1, -0.8], [0, -0.66], [1, -0.8], [0.92, -0.48], [-0.92, -0.48]);
    block(g, ink, -0.72, -0.25, 1.44, 0.17);
    for (const side of [-1, 1]) shape(g, ink, [side * 0.42, -0.5], [side * 0.62, -0.5], [side * 0.72, 0.85], [side * 0.48, 0.85]);
  },
  lily(g, ink, paper) {
    g.fillStyle = ink;
    g.beginPath();
    g.moveTo(0, 0);
    g.arc(0, 0, 0.98, -0.85, TURN - 1.45);
    g.fill();
    g.strokeStyle = paper;
    g.lineWidth = 0.07;
    for (let k = 1; k < 7; k++) {
      const a = -0.85 + (k * (TURN - 0.6)) / 7;
      g.beginPath();
      g.moveTo(0.16 * Math.cos(a), 0.16 * Math.sin(a));
      g.lineTo(0.78 * Math.cos(a), 0.78 * Math.sin(a));
      g.stroke();
    }
  },
  rocket(g, ink, paper) {
    g.rotate(0.7);
    g.fillStyle = ink;
    g.beginPath();
    g.moveTo(0, -1.05);
    g.bezierCurveTo(0.5, -0.6, 0.42, 0.1, 0.3, 0.5);
    g.lineTo(-0.3, 0.5);
    g.bezierCurveTo(-0.42, 0.1, -0.5, -0.6, 0, -1.05);
    g.fill();
    for (const side of [-1, 1]) shape(g, ink, [side * 0.36, 0.05], [side * 0.78, 0.62], [side * 0.3, 0.5]);
    oval(g, paper, 0, -0.32, 0.17);
    shape(g, ink, [-0.16, 0.6], [0.16, 0.6], [0, 1.05]);
  },
  speech(g, ink, paper) {
    block(g, ink, -0.98, -0.8, 1.96, 1.3, 0.3);
    shape(g, ink, [-0.5, 0.4], [0.05, 0.4], [-0.55, 0.95]);
    shape(g, paper, [0.18, -0.66], [-0.42, -0.06], [-0.04, -0.06], [-0.16, 0.38], [0.44, -0.24], [0.06, -0.24]);
  },
};
