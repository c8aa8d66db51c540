using Game;
using Nexo;

namespace Benchmarks;

/// <summary>
/// Hides the game's console output, so that the results of a benchmark are easy to find. Prints the hidden output only if an exception
/// occurs.
/// </summary>
internal static class QuietConsole
{
    /// <summary>Starts the game, and prints only exceptions from its log.</summary>
    public static void StartGame()
    {
        EngineConsole.PrintFilter = static (_, kind) => kind == MessageKind.Exception;
        FirstScene.Build();
    }

    /// <param name="action">The action to run. It receives the real console for its results.</param>
    public static void Run(Action<TextWriter> action)
    {
        var output = Console.Out;
        var errors = Console.Error;
        var hiddenOutput = new StringWriter();
        Console.SetOut(hiddenOutput);

        // Unlike the writer itself, Console.Out synchronises access from several threads.
        Console.SetError(Console.Out);
        try
        {
            action(output);
        }
        catch
        {
            output.Write(hiddenOutput);
            throw;
        }
        finally
        {
            Console.SetOut(output);
            Console.SetError(errors);
        }
    }
}
