/*
 * Result codes and numeric limits for tradition.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Tradition: results, consumed item limit and success rates.</summary>
public static class Tradition
{
    public const int RESULT_FAILURE = 0;
    public const int RESULT_SUCCESS = 1;
    public const int MAX_CONSUME_ITEM_QUANTITY = 10;
    /// <summary>
    /// The suffix is not the rate: 0 has 10, while 1 and 2 both have 5.
    /// </summary>
    public const int ONE_SUCCESS_RATE_0 = 10;
    public const int ONE_SUCCESS_RATE_1 = 5;
    public const int ONE_SUCCESS_RATE_2 = 5;
    public const int RATE_UP_ITEM_ONE_SUCCESS_RATE = 5;
}
