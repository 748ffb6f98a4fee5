/*
 * Carries the player's filters, sort key and direction between the search, its dialog and the
 * LocalData settings. Filters are saved by value, one setting for each kind, while sort key and
 * direction are saved as ResultType numbers. Loading leaves the record as it is when there are no
 * settings.
 */
namespace Tavrin.Client.Menu;

// What the player has chosen; the device keeps it.
public sealed partial class UserCupSortDialog
{
    /// <summary>The numbers stand in the settings file.</summary>
    public enum ResultType
    {
        /// <summary>
        /// Counting on from -1, the four filters are 0 to 3, the sort keys 4 to 6 and the
        /// directions 7 and 8. Inserting or moving a member would change what saved settings mean.
        /// </summary>
        Invalid = -1,
        FilterUserCupDate,
        FilterUserCupBody,
        FilterUserCupMotor,
        FilterUserCupEntryCount,
        SortDate,
        SortEntryCount,
        SortEntryFee,
        OrderAscending,
        OrderDescending,
        Num,
    }

    public readonly record struct ResultInfo(ResultType Type, int Value = 0);

    public sealed class SortInfo
    {
        /// <summary>
        /// Saved for a filter that is off. It has to be negative, because 0 is loaded as a real
        /// choice.
        /// </summary>
        private const int NOTHING = -1;

        public List<ResultInfo> Filter { get; set; } = [];
        public ResultInfo Sort { get; set; }
        public ResultInfo Order { get; set; }

        /// <summary>Null while that filter is off.</summary>
        public int? ValueOf(ResultType kind) =>
            Filter.Where(filter => filter.Type == kind).Select(static filter => (int?)filter.Value).LastOrDefault();

        public void LoadFilterInfo()
        {
            if (LocalData.GetInstance() is not { } settings)
                return;
            // The position in this array becomes the ResultType, so the order must follow the
            // enum. Stored values 24, -1, 0, -1 load as a date filter of 24 and a motor filter of
            // 0.
            int[] stored =
            [
                settings.UserCupFilterDate,
                settings.UserCupFilterBody,
                settings.UserCupFilterMotor,
                settings.UserCupFilterEntryCount,
            ];
            Filter =
            [
                .. stored.Select(static (value, kind) => new ResultInfo((ResultType)kind, value)).Where(static filter => filter.Value >= 0),
            ];
        }

        /// <summary>
        /// Writes all four settings, so that a filter switched off replaces its earlier value.
        /// </summary>
        public void SaveFilter() =>
            LocalData.Change(settings =>
            {
                settings.UserCupFilterDate = ValueOf(ResultType.FilterUserCupDate) ?? NOTHING;
                settings.UserCupFilterBody = ValueOf(ResultType.FilterUserCupBody) ?? NOTHING;
                settings.UserCupFilterMotor = ValueOf(ResultType.FilterUserCupMotor) ?? NOTHING;
                settings.UserCupFilterEntryCount = ValueOf(ResultType.FilterUserCupEntryCount) ?? NOTHING;
            });

        public void LoadSortInfo()
        {
            if (LocalData.GetInstance() is not { } settings)
                return;
            // A negative number keeps the sort key that the record already has, normally the
            // default from CreateDefaultSortInfo.
            if (settings.UserCupSort >= 0)
                Sort = new ResultInfo((ResultType)settings.UserCupSort);
            if (settings.UserCupOrder >= 0)
                Order = new ResultInfo((ResultType)settings.UserCupOrder);
        }

        public void SaveSortInfo() =>
            LocalData.Change(settings => (settings.UserCupSort, settings.UserCupOrder) = ((int)Sort.Type, (int)Order.Type));
    }
}
