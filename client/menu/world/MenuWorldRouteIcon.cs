/*
 * Draws the link between a stage and its parent on the world map. Instantiate makes the widget and
 * hands over to ChangeInfo, which can be called again with another route and works out position,
 * turn and length from the places of both stages.
 */
using System.Numerics;
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>The way from a stage to the one before it; its picture is one unit long and is stretched between the two.</summary>
public sealed class MenuWorldRouteIcon : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldRouteIcon";

    public sealed class Arg(RaceWorldStageRouteMaster? route_master, RectTransform? parent)
    {
        public RaceWorldStageRouteMaster? RouteMaster { get; set; } = route_master;
        public RectTransform? Parent { get; set; } = parent;
    }

    private Arg? m_arg;

    public static MenuWorldRouteIcon? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuWorldRouteIcon>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.ChangeInfo(arg.RouteMaster);
        return made;
    }

    public void ChangeInfo(RaceWorldStageRouteMaster? route_master)
    {
        if (m_arg is null)
            return;
        m_arg.RouteMaster = route_master;
        MasterDataRaceWorldStagePosition? places = MasterDataHolder.RaceWorldStagePosition;
        // A missing route, position table or stage at either end hides the icon; a later call with
        // complete data shows it again.
        if (
            route_master is null
            || places?.GetData(route_master.raceWorldStageId) is not { } child
            || places.GetData(route_master.parentRaceWorldStageId) is not { } parent
        )
        {
            GameObject.SetActive(false);
            return;
        }
        Vector2 from = MenuWorldSelectStage.PlaceOf(child),
            way = MenuWorldSelectStage.PlaceOf(parent) - from;
        Transform.LocalPosition = new(from, 0);
        // The unturned picture points up, hence the quarter turn taken off: a parent at (3, 0)
        // from the child gives 0 - 90 = -90 degrees and a length of 3, one straight above gives 0
        // degrees.
        Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.Atan2(way.Y, way.X) - MathF.PI / 2);
        Transform.LocalScale = new Vector3(1, way.Length(), 1);
        GameObject.SetActive(true);
    }
}
