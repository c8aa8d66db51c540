using Nexo;

namespace Orchado;

/// <summary>Limits the messages in the terminal to startup progress and errors. The log file contains all messages.</summary>
internal static class TerminalFilter
{
    private static readonly string[] Milestones = ["The first picture is there", "The publisher's services are ready after", "The farm can be played."];

    public static bool ShouldPrint(string message, MessageKind kind)
    {
        var isError = kind is not (MessageKind.Log or MessageKind.Warning);
        return isError || IsMilestone(message) || IsOpenedDialog(message);
    }

    private static bool IsMilestone(string message) =>
        Array.Exists(Milestones, milestone => message.StartsWith(milestone, StringComparison.Ordinal));

    private static bool IsOpenedDialog(string message) =>
        message.StartsWith("The dialog ", StringComparison.Ordinal) && message.EndsWith(" is open.", StringComparison.Ordinal);
}
