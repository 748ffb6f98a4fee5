namespace Tavrin.Client.Menu;

/// <summary>A tip for whoever has to wait, and another one for each tap.</summary>
public sealed class TipsDisplay : Component
{
    private const int TRIES = 10;

    [SceneData]
    private Label m_title = null!;

    [SceneData]
    private Label m_body = null!;

    private readonly MasterDataTips? m_tips_master = MasterDataHolder.Tips;
    private int m_prev_bgm_id = (int)SoundID.BgmID.TVRN_BGM_Unchanged;

    protected override void OnFirstFrame()
    {
        m_prev_bgm_id = SoundUtility.GetCurrentBgmID();
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Tutrial);
        OnClicked();
    }

    public void OnClicked()
    {
        string before = m_body.Text;
        for (int i = 0; i < TRIES && m_body.Text == before; i++) // the same one again would look as if the tap had missed
        {
            if (m_tips_master?.Lot() is not (var title, { Length: > 0 } body))
                return;
            m_title.Text = TextTable.GetText(title);
            m_body.Text = TextTable.GetText(body);
        }
    }

    protected override void OnDestroyed()
    {
        if (SoundUtility.GetCurrentBgmID() == (int)SoundID.BgmID.TVRN_BGM_Tutrial)
            SoundUtility.PlayBGM(m_prev_bgm_id);
    }
}
