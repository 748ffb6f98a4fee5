namespace Tavrin.Protocol.Definitions;

/// <summary>
/// Evolution: the all-wildcard item id, the highest rarity and evolution level, evolution kinds, and the exchange
/// categories of wildcards.
/// </summary>
public static class ItemEvolution
{
    public const int ALL_WILD_CARD_ITEM_ID = 76000000;
    public const int ITEM_RARITY_AND_EVOLUTION_LEVEL_MAX_VALUE = 7;
    public const int NORMAL = 1;
    public const int SPECIAL = 2;
    public const int ADVANCED = 3;
    public const int EXCHANGE_CATEGORY_WILDCARD_SPECIAL = 450;
    public const int EXCHANGE_CATEGORY_WILDCARD_ADVANCED = 308;
}
