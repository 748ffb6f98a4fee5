/*
 * Draws lots before a photo for whether it is marked and with which sprite. EnableMark picks from
 * a small cache; on a missing sprite it leaves the image off and starts Load for the empty slots,
 * so that later calls find them. Release empties the cache, and loading then starts anew on
 * demand.
 */
using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>Puts one of two pictures on some of the pictures that players take.</summary>
public sealed class SSWatermark : Component
{
    /// <summary>
    /// Upper bound of the draw, itself not reached: with two pictures, 0 and 1 pick one each, while
    /// 2 and 3 pick none.
    /// </summary>
    private const int kImageRatio = 4;
    private const string kBundleName = "Assets/Data/Bundle/xxxxx/Menu/Illust/Texture";
    private static readonly int[] s_image_ids = [20010001, 20110001];

    [SceneData]
    private Image m_watermark = null!;
    private readonly Sprite?[] m_watermark_images = new Sprite?[s_image_ids.Length];

    /// <summary>Before a picture is taken. The first may go without, while the illustrations are on their way.</summary>
    public void EnableMark()
    {
        m_watermark.GameObject.SetActive(true);
        int index = MathUtility.Random.Next(kImageRatio);
        Sprite? sprite = index < m_watermark_images.Length ? m_watermark_images[index].OrNull() : null;
        m_watermark.Sprite = sprite;
        m_watermark.Enabled = sprite is not null;
        if (index >= m_watermark_images.Length || sprite is not null)
            return;
        for (int i = 0; i < s_image_ids.Length; i++)
            if (m_watermark_images[i] == null)
                CoroutineHelper.StartStaticCoroutine(Load(i));
    }

    public void DisableMark() => m_watermark.GameObject.SetActive(false);

    public void Release()
    {
        m_watermark.Sprite = null;
        Array.Clear(m_watermark_images);
    }

    private IEnumerator Load(int index)
    {
        // Without a scene or a request the slot stays null, so a later draw that misses it tries
        // again.
        if (SceneStock.GetActiveSceneObject()?.LoadFromAssetBundle<Sprite>(kBundleName, s_image_ids[index] + ".png") is not { } request)
            yield break;
        yield return request;
        m_watermark_images[index] = request.asset;
    }
}
