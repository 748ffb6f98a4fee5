/*
 * Fills the consent dialog from templates in its prefab. Setup copies one tab for each consent in
 * the core, adds a check box for each real choice, and hides the templates. A tap on a tab goes to
 * Select, which moves the highlight and loads the page; a tap on a check box changes the core at
 * once, so nothing has to be collected when the dialog ends. The dialog's owner calls Setup once
 * and Rest just before closing.
 */
using Tavrin.Client.Menu;

namespace Tavrin.Client.Corvane;

/// <summary>Tabs with the pages of the consent service, and a check box for each choice.</summary>
public sealed class CorvaneDialogParts : Component
{
    private const string kResourcePath = "Menu/Corvane/Corvane",
        kCheckMark = "CheckMark";
    /// <summary>
    /// Which picture of a tab's image container is shown: marked or not.
    /// </summary>
    private const int kButton_On = 1,
        kButton_Off = 0;

    [SceneData]
    private Button m_base_tab = null!;

    [SceneData]
    private Button m_base_check = null!;

    [SceneData]
    private Button m_confirm_selct = null!;

    [SceneData]
    private PageView m_web_view_object = null!;
    private UIImageContainer? m_current_tab_image;

    public static CorvaneDialogParts? Instantiate() => Widget.Make<CorvaneDialogParts>(kResourcePath);

    public void Setup(CorvaneCore core, Action? confirm_select, string button_text)
    {
        foreach (CorvaneCore.ConsentData data in core.ConsentList)
        {
            Button tab = Copy(m_base_tab, data.Type);
            UIImageContainer? picture = tab.GetComponentInChildren<UIImageContainer>(includeInactive: true);
            // The address is read at the tap and not now, so a page set later is still found.
            tab.Clicked.AddListener(() => Select(picture, data.URL));
            // The overview is the page shown at the start and gets no check box, as there is
            // nothing to choose.
            if (data.Type == CorvaneCore.ConsentType.Overview)
                Select(picture, data.URL);
            else
                AddChoice(core, data);
        }
        m_base_tab.GameObject.SetActive(false);
        m_base_check.GameObject.SetActive(false);
        // The controller passes null and an empty text for a player whose choices are known, which
        // hides the button; for a new player it passes both.
        bool can_confirm = confirm_select is not null && button_text.Length > 0;
        m_confirm_selct.GameObject.SetActive(can_confirm);
        if (can_confirm)
        {
            m_confirm_selct.Clicked.AddListener(confirm_select!);
            m_confirm_selct.GetComponentInChildren<Label>(includeInactive: true)!.Text = button_text;
            m_confirm_selct.Transform.SetAsLastSibling();
        }
        m_web_view_object.SendsLinks = true;
        // What the page reports is taken as an address and opened in BrowserPage instead of inside
        // the dialog.
        m_web_view_object.OnMessage = static address => BrowserPage.Open(address);
    }

    private static Button Copy(Button template, CorvaneCore.ConsentType type)
    {
        Button copy = Instantiate(template, template.Transform.Parent);
        copy.GameObject.SetActive(true);
        // The enum name is part of the text key: Analysis gives TEXT_ID_CORVANE_CONSENT_ANALYSIS.
        // Renaming a ConsentType therefore changes which text is looked up.
        copy.GetComponentInChildren<Label>(includeInactive: true)!.Text = $"TEXT_ID_CORVANE_CONSENT_{type}".ToUpperInvariant();
        return copy;
    }

    private void AddChoice(CorvaneCore core, CorvaneCore.ConsentData data)
    {
        Button check = Copy(m_base_check, data.Type);
        GameObject? mark = check.Transform.FindDeep(kCheckMark)?.GameObject;
        mark?.SetActive(data.Value);
        // The mark is set from the core after the toggle and not flipped by itself, so picture and
        // stored choice cannot drift apart.
        check.Clicked.AddListener(() =>
        {
            core.ToggleConsentValue(data.Type);
            mark.OrNull()?.SetActive(core.GetConsentValue(data.Type));
        });
    }

    /// <summary>A consent without a page leaves the one that is shown.</summary>
    private void Select(UIImageContainer? tab, string address)
    {
        // The old tab goes off before the new one goes on; in the other order, a tap on the
        // current tab would leave it unmarked.
        if (m_current_tab_image.IsAlive())
            m_current_tab_image.Index = kButton_Off;
        m_current_tab_image = tab;
        if (tab.IsAlive())
            tab.Index = kButton_On;
        if (address.Length > 0)
            m_web_view_object.Load(address);
    }

    /// <summary>The dialog goes: nothing answers any more.</summary>
    public void Rest()
    {
        // Without a CanvasGroup on this object nothing is switched off.
        if (GetComponent<CanvasGroup>() is { } group)
            group.TakesTouches = false;
    }
}
