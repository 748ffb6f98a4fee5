namespace Tavrin.Content.Sound;

/// <summary>Left and right samples that grow as far as something is added.</summary>
internal sealed class StereoMix(int length = 0)
{
    public double[] Left = new double[length];
    public double[] Right = new double[length];

    public int Length { get; private set; } = length;

    public void Add(int at, double left, double right)
    {
        if (at >= Length)
        {
            Length = at + 1;
            if (Length > Left.Length)
            {
                Array.Resize(ref Left, Math.Max(Length, Left.Length * 2));
                Array.Resize(ref Right, Left.Length);
            }
        }
        Left[at] += left;
        Right[at] += right;
    }

    public void Cut(int length)
    {
        Array.Resize(ref Left, length);
        Array.Resize(ref Right, length);
        Length = length;
    }
}
