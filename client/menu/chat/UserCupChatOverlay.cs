using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>One post over everything, until a touch beside it.</summary>
public sealed class UserCupChatOverlay : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupChatOverlay";
    private const float DISTANCE = 44;

    /// <summary>A line of the chat ends so far below its post.</summary>
    private const float SEAM = 24;

    [SceneData]
    private RectTransform m_parent_plate = null!;

    [SceneData]
    private RectTransform m_image_arrow = null!;

    /// <param name="from">What was touched: the post stands below it, or above it in the lower half of the screen.</param>
    public static UserCupChatOverlay? Instantiate(
        ChatPostInfo post,
        Vector3 from,
        Action? on_clicked_post,
        Action<Vector3>? on_clicked_response
    )
    {
        if (Widget.Make<UserCupChatOverlay>(TEMPLATE_PATH, DialogRoot.GetInstance?.Transform) is not { } made)
            return null;
        Widget
            .Make<UserCupChatLine>(UserCupChatLine.TEMPLATE_PATH, made.m_parent_plate)
            ?.Show(post, has_date: true, has_post: true)
            ?.Show(post, on_clicked_post, on_button: null, on_clicked_response);
        made.StandBeside(from);
        return made;
    }

    private void StandBeside(Vector3 touched)
    {
        Rect screen = RectTransform!.Rect;
        Vector3 place = RectTransform.InverseTransformPoint(touched);
        float y = place.Y;
        bool is_below = y > screen.Center.Y;
        PointAt(place, is_below);
        float edge = is_below ? 1 : 0;
        m_parent_plate.AnchorMin = m_parent_plate.AnchorMin with { Y = edge };
        m_parent_plate.AnchorMax = m_parent_plate.AnchorMax with { Y = edge };
        m_parent_plate.Pivot = m_parent_plate.Pivot with { Y = edge };
        y += is_below ? -DISTANCE - screen.YMax : DISTANCE - screen.Min.Y;
        m_parent_plate.AnchoredPosition = m_parent_plate.AnchoredPosition with { Y = y };
    }

    /// <summary>From the post's edge to what was touched.</summary>
    private void PointAt(Vector3 place, bool is_below)
    {
        float half = m_image_arrow.Rect.Height / 2;
        place.Y += is_below ? half - DISTANCE : DISTANCE + SEAM - half;
        m_image_arrow.Position = RectTransform!.TransformPoint(place);
        m_image_arrow.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, is_below ? MathF.PI : 0);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Destroy(GameObject);
    }
}
