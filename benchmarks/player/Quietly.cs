namespace Benchmarks;

/// <summary>Keeps the game's own log off the console, which would bury the results.</summary>
internal static class Quietly
{
    /// <param name="play">Writes its results to the console that it is given.</param>
    public static void Run(Action<TextWriter> play)
    {
        var output = Console.Out;
        Console.SetOut(TextWriter.Null);
        try
        {
            play(output);
        }
        finally
        {
            Console.SetOut(output);
        }
    }
}
