using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>What the person behind a counter says: a line for the situation, drawn at random and never the same twice in a row.</summary>
public sealed class MenuSituationMessage : Component
{
    private const string STATE_IN = "ShopMessage_In",
        STATE_OUT = "ShopMessage_Out";

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_image_staff = null!;

    [SceneData]
    private TextTableText m_text_message = null!;
    private string m_message_text_id = "";
    private Routine? m_wait;

    /// <param name="confirm_id_list">Which lines fit now; without it those that always do.</param>
    public void ChangeMessageType(int category, int situation_id, List<int>? confirm_id_list = null)
    {
        if (
            Choose(
                MasterDataHolder.ShopSituation?.Rows ?? [],
                category,
                situation_id,
                confirm_id_list ?? [0],
                m_message_text_id,
                MathUtility.Random.Next()
            )
            is not { } row
        )
            return; // what is said already stays
        m_message_text_id = row.textId;
        CoroutineHelper.StopStaticCoroutine(m_wait);
        m_wait = null;
        if (m_animator.GetState().NameHash == Animator.Hash(STATE_IN))
            m_wait = MenuUtility.WaitAnimation(m_animator, STATE_OUT, layer_index: 0, () => Say(row), flag_start: true);
        else
            Say(row);
    }

    private void Say(ShopSituationMaster row)
    {
        if (this == null)
            return;
        m_text_message.text = row.textId;
        m_text_message.Transform.Parent!.GameObject.SetActive(true);
        MenuUtility.LoadCharacterSprite(m_image_staff, row.charaFaceId.ToString());
        m_animator.Play(STATE_IN);
    }

    /// <summary>By weight, without the line that is shown.</summary>
    internal static ShopSituationMaster? Choose(
        IEnumerable<ShopSituationMaster> rows,
        int category,
        int situation_id,
        List<int> confirm_ids,
        string shown,
        int chance
    )
    {
        List<ShopSituationMaster> fitting =
        [
            .. rows.Where(row =>
                row.category == category && row.situationId == situation_id && row.textId != shown && confirm_ids.Contains(row.confirmId)
            ),
        ];
        int sum = fitting.Sum(static row => row.rate);
        if (sum < 1)
            return null;
        chance %= sum;
        return fitting.Find(row => (chance -= row.rate) < 0);
    }
}
