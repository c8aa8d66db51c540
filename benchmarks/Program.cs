/*
 * Finds the topics in this assembly by reflection and runs them in order of name; the first
 * argument filters the names, later ones become options.
 */
using Benchmarks;

var nameFilter = args.FirstOrDefault() ?? "";
var topics = typeof(Topic).Assembly.GetTypes()
    .Where(static type => type.IsSubclassOf(typeof(Topic)))
    .Select(static type => (Topic)Activator.CreateInstance(type)!)
    .Where(topic => topic.Name.Contains(nameFilter, StringComparison.OrdinalIgnoreCase))
    .OrderBy(static topic => topic.Name, StringComparer.Ordinal);
foreach (var topic in topics)
{
    Console.WriteLine(topic.Name);
    topic.Options = [.. args.Skip(1)];
    topic.Run(new ResultTable());
}
