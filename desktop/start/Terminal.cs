using Nexo;

namespace Orchado;

/// <summary>What a player sees who starts the game in a terminal: how far the start has come, and what went wrong. The log of the run has the rest.</summary>
internal static class Terminal
{
    private static readonly string[] Milestones = ["The first picture is there", "The publisher's services are ready after", "The farm can be played."];

    public static bool Shows(string message, MessageKind kind) => kind is not (MessageKind.Log or MessageKind.Warning)
        || Array.Exists(Milestones, milestone => message.StartsWith(milestone, StringComparison.Ordinal))
        || (message.StartsWith("The dialog ", StringComparison.Ordinal) && message.EndsWith(" is open.", StringComparison.Ordinal));
}
