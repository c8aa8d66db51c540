using System.Globalization;

namespace Quenza.Qdk.Services.Common;

/// <summary>What the lines of all job storages have in common.</summary>
internal static class JobLines
{
    private const int CheckedLength = 32;

    /// <summary>The job of a line; none when the line is not to be used.</summary>
    public static T? Read<T>(this IJobSerializer<T> serializer, string line)
    {
        var comma = line.LastIndexOf(',');
        return serializer.Deserialize(line[..comma], line[(comma + 1)..]) is { } job && serializer.IsValid(job) ? job : default;
    }

    /// <summary>What is wrong with a line; none when it can be read.</summary>
    public static string? FindFault(string? line)
    {
        if (string.IsNullOrEmpty(line))
        {
            return "Serialized string is null or empty";
        }

        if (line.Length < 3)
        {
            return "Serialized string is too short";
        }

        for (var i = Math.Min(line.Length, CheckedLength) - 1; i >= 0; i--)
        {
            if (char.IsControl(line[i]) && !char.IsWhiteSpace(line[i]))
            {
                return string.Create(
                    CultureInfo.InvariantCulture, $"Serialized string contains wrong char with code {(int)line[i]} at position {i}");
            }
        }

        return line.LastIndexOf(',') switch
        {
            -1 => "Serialized string does not contain 'comma' as separator",
            var comma when comma == line.Length - 1 => "Serialized string ends with 'comma'",
            _ => null,
        };
    }
}
