using Game;
using Nexo;

namespace Benchmarks;

/// <summary>Keeps what the game prints off the console, where it would bury the results, and shows it when something fails.</summary>
internal static class Quietly
{
    /// <summary>Begins the game, of whose log only exceptions are printed.</summary>
    public static void Begin()
    {
        EngineConsole.PrintFilter = static (_, kind) => kind == MessageKind.Exception;
        FirstScene.Build();
    }

    /// <param name="play">Writes its results to the console that it is given.</param>
    public static void Run(Action<TextWriter> play)
    {
        var (output, errors, said) = (Console.Out, Console.Error, new StringWriter());
        Console.SetOut(said);
        Console.SetError(Console.Out);
        try
        {
            play(output);
        }
        catch
        {
            output.Write(said);
            throw;
        }
        finally
        {
            Console.SetOut(output);
            Console.SetError(errors);
        }
    }
}
