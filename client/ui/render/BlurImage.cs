using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Takes the picture of the whole screen, small and blurred, as a backdrop for what comes in front.</summary>
public sealed class BlurImage : Component
{
    private const int BLUR_COUNT = 2, DOWN_SAMPLE_BLUR = 4;
    private Texture? m_texture;

    /// <summary>Called with the texture and the share of it that holds the picture. Set it in the frame of the start.</summary>
    public Action<Texture, Vector2>? OnGenerated { get; set; }

    public static BlurImage StartGenerate(GameObject target)
    {
        var made = target.AddComponent<BlurImage>();
        made.StartRoutine(made.Generate());
        return made;
    }

    private IEnumerator Generate()
    {
        yield return WaitEndOfFrame.Instance;
        int width = App.Current.Window.Width, height = App.Current.Window.Height, small_width = Math.Max(1, width / DOWN_SAMPLE_BLUR), small_height = Math.Max(1, height / DOWN_SAMPLE_BLUR);
        uint[] screen = App.Current.Drawing.IsOff ? new uint[width * height] : App.Current.Drawing.ReadWindow();
        var size = new Vector2(PowerOfTwo(small_width), PowerOfTwo(small_height));
        Operation<uint[]> blurring = App.Current.Background.Run(() =>
        {
            uint[] small = PixelBlur.Shrink(screen, width, height, DOWN_SAMPLE_BLUR);
            for (int radius = 1; radius <= BLUR_COUNT; radius++) small = PixelBlur.Blur(small, small_width, small_height, radius * 2);
            return PixelBlur.Place(small, small_width, small_height, (int)size.X, (int)size.Y);
        });
        yield return blurring;
        if (blurring.Result is not { } pixels) yield break;
        Destroy(m_texture);
        m_texture = new Texture((int)size.X, (int)size.Y, pixels);
        OnGenerated?.Invoke(m_texture, new Vector2(small_width, small_height) / size);
    }

    private static int PowerOfTwo(int value) => (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(4, value));

    protected override void OnDestroyed() => Destroy(m_texture);
}
