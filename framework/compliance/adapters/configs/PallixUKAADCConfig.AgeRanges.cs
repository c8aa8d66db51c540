using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

public partial class PallixUKAADCConfig
{
    /// <summary>The age ranges that the age gate offers. In JSON, they are written as [[0,12],[13,15],[16,17],[18,null]].</summary>
    public class AgeRanges : IJsonSerializable<AgeRanges>
    {
        private readonly Logger _logger = Logger.Factory.Create<AgeRanges>();

        public List<AgeRange> Values { get; } = [];

        /// <summary>Players below this age are too young. The value is 0 until <see cref="SetMinAge"/> is called.</summary>
        public int MinAge { get; private set; }

        public void SetMinAge(int minAge) => MinAge = minAge;

        public bool IsSubject(int age) => age < MinAge;

        /// <summary>Always returns null, because the ranges are never written.</summary>
        public string? ToJson() => null;

        /// <summary>
        /// Adds the age ranges from a JSON array. If a range is invalid, returns null and keeps only the ranges before it.
        /// </summary>
        public AgeRanges? FromJson(string? value)
        {
            try
            {
                foreach (var element in JArray.Parse(value ?? ""))
                {
                    if (!TryAdd(element))
                    {
                        return null;
                    }
                }

                return this;
            }
            catch (JsonException e)
            {
                _logger.Error("Json deserialization failed with an exception.", e);
                return null;
            }
        }

        /// <summary>Returns the offered age range that the text describes, such as "13-15", or null if it is not offered.</summary>
        public AgeRange? MatchFromString(string? text)
        {
            var range = AgeRange.FromString(text);
            if (range == null)
            {
                _logger.Error("Invalid Age Range format: " + text);
                return null;
            }

            return Values.Find(range.Equals);
        }

        public string[] ToOptions() => [.. Values.Select(static range => range.ToString())];

        public override string ToString() => $"[{string.Join(", ", ToOptions())}]";

        /// <summary>
        /// Adds an age range from a JSON array with the lowest and the highest age. Returns false if an age is invalid. If the element is
        /// not an array, skips it and returns true.
        /// </summary>
        private bool TryAdd(JToken element)
        {
            if (element is not JArray ages)
            {
                _logger.Error(
                    "Json deserialization failed with an exception on item because sub elements of root is not array: "
                    + element.ToString(Formatting.None));
                return true;
            }

            try
            {
                Values.Add(new AgeRange((int)ages[0], (int?)ages[1]));
                return true;
            }
            catch (Exception e) when (e is FormatException or ArgumentException or OverflowException or InvalidCastException)
            {
                _logger.Error("Json deserialization failed with an exception on item: " + element.ToString(Formatting.None), e);
                return false;
            }
        }
    }
}
