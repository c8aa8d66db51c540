namespace Benchmarks;

/// <summary>One thing to measure. Each topic is a class in a file of its own; the program finds it by itself.</summary>
internal abstract class Topic
{
    /// <summary>What is measured, in a few words; the program runs the topics whose name contains its argument.</summary>
    public abstract string Name { get; }

    /// <summary>Measures and reports each result as a row.</summary>
    public abstract void Run(Table table);
}
