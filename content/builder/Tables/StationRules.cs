using System.Text.Json;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Content.Tables;

/// <summary>The map of stations: three cities in each prefecture, a handful of places in each city.</summary>
internal static class StationRules
{
    private const string Prefectures = "content/tables/prefectures.tsv",
        Places = "content/tables/places.tsv";
    private const double Degree = 10000000;

    /// <summary>More would lie in the sea.</summary>
    private const int PlacesPerCity = 17;
    private const int Official = 2;

    /// <summary>Each city has other ones of the common names.</summary>
    private const int NamesToNextCity = 7;

    // City numbers within a prefecture; a city's code is the prefecture's and this.
    private static readonly int[] s_cities = [101, 108, 115];

    /// <summary>The race screen of a station announces these rewards; the server pays the same ones.</summary>
    public static IEnumerable<UgcPrefectureMaster> PrefectureRows(TableSources sources)
    {
        List<RaceRewardItem> rewards =
        [
            .. JsonDocument
                .Parse(sources.Build.Bytes(TableSources.Economy))
                .RootElement.GetProperty("stations")
                .GetProperty("battleReward")
                .GetProperty("rows")
                .EnumerateArray()
                .Select(row => new RaceRewardItem
                {
                    raceRewardType = row[0].GetInt32(),
                    itemId = row[1].GetInt32(),
                    quantity = row[2].GetInt32(),
                    rarity = row[3].GetInt32(),
                }),
        ];
        return Rows(sources)
            .Select(row => new UgcPrefectureMaster
            {
                prefectureCode = row.Int("prefectureCode"),
                prefectureName = row["prefectureName"],
                rewardList = rewards,
            });
    }

    public static IEnumerable<UgcAreaMaster> Areas(TableSources sources) =>
        Rows(sources)
            .Select(row => new UgcAreaMaster
            {
                ugcAreaId = row.Int("prefectureCode"),
                ugcTournamentAreaGroupId = 1,
                ugcAreaGroupId = row.Int("ugcRegionId"),
                ugcRegionId = row.Int("ugcRegionId"),
                prefectureCode = row.Int("prefectureCode"),
            });

    /// <summary>An address is the prefecture's name with the city's right behind it, so the city brings the comma.</summary>
    public static IEnumerable<UgcCityMaster> Cities(TableSources sources) =>
        Rows(sources)
            .SelectMany(row =>
                row["cities"].Split(" / ").Select((name, i) => new UgcCityMaster { cityCode = City(row, i), cityName = ", " + name })
            );

    public static IEnumerable<UgcSymbolMaster> Symbols(TableSources sources)
    {
        string[] names = [.. Tsv.Read(sources.Build, Places).Rows.Select(static row => row["name"])];
        int cities = 0;
        foreach (Tsv.Row row in Rows(sources))
        {
            double latitude = double.Parse(row["latitude"]);
            double longitude = double.Parse(row["longitude"]);
            for (int city = 0; city < s_cities.Length; city++, cities++)
            {
                // The middle city lies in the middle, the others to its sides; places spread round a city in a spiral.
                double y = latitude + 0.16 * (city - 1);
                double x = longitude + 0.24 * (city - 1) * (latitude > 35.5 ? 1 : -1);
                for (int place = 0; place < PlacesPerCity; place++)
                {
                    double turn = place * 2.399963 + row.Int("prefectureCode");
                    double away = 0.035 * Math.Sqrt(place);
                    bool official = place == 0 && city == 1;
                    yield return new UgcSymbolMaster
                    {
                        symbolId = (official ? 200000000 : 100000000) + City(row, city) * 1000 + place,
                        symbolType = official ? Official : 1,
                        latitude = (int)Math.Round((y + away * Math.Sin(turn)) * Degree),
                        longitude = (int)Math.Round((x + away * 1.22 * Math.Cos(turn)) * Degree),
                        prefectureCode = row.Int("prefectureCode"),
                        cityCode = City(row, city),
                        placeName = names[(cities * NamesToNextCity + place) % names.Length],
                    };
                }
            }
        }
    }

    private static int City(Tsv.Row row, int city) => row.Int("prefectureCode") * 1000 + s_cities[city];

    private static List<Tsv.Row> Rows(TableSources sources) => Tsv.Read(sources.Build, Prefectures).Rows;
}
