using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>The picture of the ticket that looks into rivals and pays for races.</summary>
public sealed class MenuPvpTicketImage : Component
{
    protected override void OnFirstFrame() => CoroutineHelper.StartStaticCoroutine(Load());

    /// <summary>A screen has its bundles only after its first frame, and may lie hidden until then.</summary>
    private IEnumerator Load()
    {
        while (this != null && SceneObject.Of(GameObject)?.AssetBundleStock is null)
            yield return null;
        if (this != null)
            MenuUtility.LoadConsumeIconSprite(GetComponent<Image>(), PvpItemId.GekisouTicket);
    }
}
