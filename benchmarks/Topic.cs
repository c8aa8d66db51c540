namespace Benchmarks;

/// <summary>One thing to measure. Each topic is a class in a file of its own; the program finds it by itself.</summary>
internal abstract class Topic
{
    /// <summary>What is measured, in a few words; the program runs the topics whose name contains its argument.</summary>
    public abstract string Name { get; }

    /// <summary>Further arguments of the program, for topics that can be asked for something in particular.</summary>
    public IReadOnlyList<string> Details { get; set; } = [];

    /// <summary>Measures and reports each result as a row.</summary>
    public abstract void Run(Table table);
}
