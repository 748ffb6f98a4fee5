namespace Tavrin.Client.Menu;

/// <summary>Lines that several of the world's screens keep in a holder of theirs.</summary>
internal static class WorldLines
{
    /// <summary>The bonuses that are active; the holder is hidden without any.</summary>
    public static void ShowBuffs(this RectTransform? holder, List<Buff.BuffInfo>? buffs, Action? on_ended = null)
    {
        if (!holder.IsAlive())
            return;
        holder.GameObject.SetActive(buffs is { Count: > 0 });
        if (buffs is not { Count: > 0 })
            return;
        if (FirstChild<Buff>(holder) is { } shown)
            shown.ChangeInfo(buffs);
        else if (Buff.Instantiate(new Buff.Arg(buffs, holder)) is { } made)
            made.OnEnded += on_ended;
    }

    public static void ShowCost(this RectTransform holder, int item_id, int cost, int cost_buff, bool is_white)
    {
        if (FirstChild<GatsLayout>(holder) is { } line)
            line.ChangeInfo(item_id, cost, cost_buff, is_white);
        else
            GatsLayout.Instantiate(new GatsLayout.Arg(item_id, cost, cost_buff, is_white, holder));
    }

    public static T? FirstChild<T>(this Transform holder)
        where T : Component => holder.ChildCount > 0 ? holder.GetChild(0).GameObject.GetComponent<T>() : null;
}
