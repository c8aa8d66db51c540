using System.Globalization;
using System.Text.RegularExpressions;

namespace Vrelworks.Framework.Services.Compliance;

public partial class PallixUKAADCConfig
{
    /// <summary>An age range that players can choose, such as "13-15" or "18+".</summary>
    /// <param name="MaxAge">The highest age in the range, or null if the range has no upper limit.</param>
    public sealed partial record AgeRange(int MinAge, int? MaxAge)
    {
        public static bool IsValidFormat(string? text) => FromString(text) != null;

        /// <summary>Parses an age range. Returns null if the text is invalid.</summary>
        public static AgeRange? FromString(string? text)
        {
            if (text == null)
            {
                return null;
            }

            var match = RangePattern().Match(text);
            if (!match.Success || !TryParseAge(match.Groups["minAge"], out var youngestAge))
            {
                return null;
            }

            var hasUpperLimit = match.Groups["maxAge"].Success;
            if (!hasUpperLimit)
            {
                return new AgeRange(youngestAge, MaxAge: null);
            }

            return TryParseAge(match.Groups["maxAge"], out var oldestAge) ? new AgeRange(youngestAge, oldestAge) : null;
        }

        /// <summary>Returns whether all players in this age range are too young to play.</summary>
        /// <param name="minAge">
        /// The minimum age to play, or 0 if there is no age limit. A range that ends at exactly this age also counts as too young.
        /// </param>
        public bool IsSubject(int minAge) => minAge >= 1 && MaxAge <= minAge;

        public override string ToString() => MaxAge == null ? $"{MinAge}+" : $"{MinAge}-{MaxAge}";

        private static bool TryParseAge(Group digits, out int age) =>
            int.TryParse(digits.ValueSpan, NumberStyles.None, CultureInfo.InvariantCulture, out age);

        [GeneratedRegex(@"^(?<minAge>[0-9]+)(\+|-(?<maxAge>[0-9]+))\z")]
        private static partial Regex RangePattern();
    }
}
