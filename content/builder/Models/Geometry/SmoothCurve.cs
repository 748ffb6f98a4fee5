namespace Tavrin.Content.Models;

/// <summary>A curve through points that never swings beyond them.</summary>
public sealed class SmoothCurve
{
    readonly float[] _x, _y, _slope;

    public SmoothCurve(float[] x, float[] y)
    {
        if (x.Length != y.Length) throw new InvalidDataException($"a curve has {x.Length} places and {y.Length} values");
        _x = x;
        _y = y;
        var n = x.Length;
        var secant = new float[n - 1];
        for (var i = 0; i + 1 < n; i++) secant[i] = (y[i + 1] - y[i]) / (x[i + 1] - x[i]);
        _slope = new float[n];
        _slope[0] = secant[0];
        _slope[^1] = secant[^1];
        for (var i = 1; i + 1 < n; i++) _slope[i] = secant[i - 1] * secant[i] <= 0 ? 0 : (secant[i - 1] + secant[i]) / 2;
        for (var i = 0; i + 1 < n; i++)
        {
            if (secant[i] == 0) { _slope[i] = _slope[i + 1] = 0; continue; }
            float a = _slope[i] / secant[i], b = _slope[i + 1] / secant[i], size = a * a + b * b;
            if (size <= 9) continue;
            var hold = 3 / MathF.Sqrt(size);
            _slope[i] = hold * a * secant[i];
            _slope[i + 1] = hold * b * secant[i];
        }
    }

    public float At(float x)
    {
        if (x <= _x[0]) return _y[0];
        if (x >= _x[^1]) return _y[^1];
        var i = 0;
        while (x > _x[i + 1]) i++;
        float h = _x[i + 1] - _x[i], t = (x - _x[i]) / h, t2 = t * t, t3 = t2 * t;
        return _y[i] * (2 * t3 - 3 * t2 + 1) + h * _slope[i] * (t3 - 2 * t2 + t) + _y[i + 1] * (3 * t2 - 2 * t3) + h * _slope[i + 1] * (t3 - t2);
    }
}
