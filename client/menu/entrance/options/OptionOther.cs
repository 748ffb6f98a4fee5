/*
 * Leads to legal pages, the star coin screen, the consent dialog and the page for deleting the
 * account. Some pages open in the browser by way of m_url_list; others open as scenes on top of
 * this one, with the destination as argument. When such a scene closes, OnFront sets up the footer
 * again.
 */
using Tavrin.Client.Corvane;

namespace Tavrin.Client.Menu;

/// <summary>The player's data, and pages that the law asks for.</summary>
[SceneBehaviour]
public sealed class OptionOther : Component
{
    private const string DELETE_ACCOUNT_REGION = "jpn";

    private readonly URLList m_url_list = URLList.Load();
    private SceneObject m_scene_object = null!;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args) => OptionFooter.Show(m_scene_object = scene);

    /// <summary>
    /// Scenes opened from here may take over the footer: OptionStarCoin, for one, places the bar
    /// before itself and makes the back button close it. This takes both back for this screen.
    /// </summary>
    [CalledOnSceneFront]
    private void OnFront() => OptionFooter.Show(m_scene_object);

    public void OnTermsOfService() => OpenBrowser(URLList.Destination.TermsOfService);

    public void OnPrivacyPolicy() => OpenBrowser(URLList.Destination.PrivacyPolicy);

    public void OnCopyRight() => Open(SceneID.WebView, URLList.Destination.CopyRight);

    public void OnCommercialLaw() => Open(SceneID.WebView, URLList.Destination.TransactionLaw);

    public void OnSettlementLaw() => Open(SceneID.WebView, URLList.Destination.SettlementLaw);

    public void OnStarCoin() => Open(SceneID.OptionStarCoin);

    private void Open(SceneID scene, params object?[] args)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(scene, args);
    }

    private void OpenBrowser(URLList.Destination page)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        BrowserPage.Open(m_url_list.GetURL(page));
    }

    public void OnPrivacyOptions()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The lambda is static and so holds nothing of this screen, which may be closed before the
        // flow ends. Success is passed over without a message.
        CorvaneWrapper.RequestOpenConsentDialog(static code =>
        {
            if (Corvane.ErrorCode.IsError(code))
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_OPTION_OTHER_CORVANE_ERROR");
        });
    }

    public void OnDeleteAccount() => BrowserPage.Open(m_url_list.GetURL(URLList.Destination.DeleteAccount, DELETE_ACCOUNT_REGION));
}
