/*
 * Shows a trophy and the image of its name, made from a template under the given parent.
 * Instantiate returns null when Widget.Make does, and ChangeInfo can put another trophy on the
 * same plate.
 */
namespace Tavrin.Client.Ui;

/// <summary>The trophy that a racer shows, with its name.</summary>
public sealed class TrophyPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/TrophyPlate_1";

    public sealed class Arg(int trophy_id, Transform? parent)
    {
        public int TrophyId { get; set; } = trophy_id;
        public Transform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Image m_image_trophy = null!,
        m_image_name = null!;

    public static TrophyPlate? Instantiate(Arg arg)
    {
        TrophyPlate? made = Widget.Make<TrophyPlate>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.TrophyId);
        return made;
    }

    public void ChangeInfo(int trophy_id)
    {
        // Hidden before the loads, so that the earlier trophy is not left standing under a new id.
        m_image_trophy.GameObject.SetActive(false);
        m_image_name.GameObject.SetActive(false);
        ItemSprites.LoadTrophy(m_image_trophy, trophy_id, IconSpriteType.Small);
        ItemSprites.LoadTrophyName(m_image_name, trophy_id, IconSpriteType.Small);
    }
}
