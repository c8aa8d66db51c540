namespace Benchmarks;

/// <summary>Base class of all benchmarks. The program finds and runs all derived classes.</summary>
internal abstract class Topic
{
    /// <summary>
    /// A short description of what is measured. To select topics, pass a part of their names to the program as its first argument.
    /// </summary>
    public abstract string Name { get; }

    /// <summary>The command line arguments after the name of the topic, which some topics use as options.</summary>
    public IReadOnlyList<string> Options { get; set; } = [];

    /// <summary>Runs the benchmark and adds each result to the table.</summary>
    public abstract void Run(ResultTable table);
}
