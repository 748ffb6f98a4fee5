/*
 * Shows a class standing as shares of one length: the rising part, the falling part and the
 * player's flag. Show works out the length in places and hides what has no line or rank; Set gives
 * a part its width.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The class as a ruler: who rises, who stays, who falls, and the player's own flag on it.</summary>
public sealed class ClassRuler : Component
{
    private const float LEAST = 0.08f,
        ROOM = 0.9f;
    private const int PLAYERS = 50;

    [SceneData]
    private Image m_image_up = null!;

    [SceneData]
    private Image m_image_down = null!;

    [SceneData]
    private GameObject m_obj_you = null!;

    [SceneData]
    private Label m_text_up = null!;

    [SceneData]
    private Label m_text_down = null!;

    public void Show(SeasonClassRankingTop? standing)
    {
        GameObject.SetActive(standing is not null);
        if (standing is not { } at)
            return;
        // At least 50 places, more if the rank or the falling line lies beyond.
        int last = Math.Max(PLAYERS, Math.Max(at.rank, at.rankingDemotedLine));
        Set(m_image_up, at.rankingPromotedLine > 0, (float)at.rankingPromotedLine / last);
        // The falling line itself counts: from 41 of 50 it is (50 - 41 + 1) / 50 = 0.2.
        Set(m_image_down, at.rankingDemotedLine > 0, (float)(last - at.rankingDemotedLine + 1) / last);
        m_text_up.Text = at.rankingPromotedLine > 0 ? TextTable.GetText("TEXT_ID_UI_RULER_RISES", at.rankingPromotedLine) : "";
        m_text_down.Text = at.rankingDemotedLine > 0 ? TextTable.GetText("TEXT_ID_UI_RULER_FALLS", at.rankingDemotedLine) : "";
        m_obj_you.SetActive(at.rank > 0);
        // By its anchors: the ruler has no width before its first layout.
        RectTransform flag = m_obj_you.RectTransform!;
        // The middle of the place: rank 1 of 50 stands at 0.9 * 0.5 / 50 = 0.009.
        float share = ROOM * Math.Clamp((at.rank - 0.5f) / last, 0, 1);
        (flag.AnchorMin, flag.AnchorMax) = (flag.AnchorMin with { X = share }, flag.AnchorMax with { X = share });
    }

    private static void Set(Image part, bool is_shown, float share)
    {
        part.GameObject.SetActive(is_shown);
        if (part.GetComponent<LayoutElement>() is not { } place)
            return;
        // A narrow part keeps a least width.
        place.Share = place.Share with { X = Math.Max(LEAST, share) };
        place.MarkForLayout();
    }
}
