using System.Reflection;
using Quenza.Core.QLogger;

namespace Quenza.Core;

public sealed partial class Qdk
{
    private static void ValidateDependencyRules(IReadOnlyCollection<Type> registered)
    {
        foreach (var type in registered)
        {
            foreach (var rule in type.GetCustomAttributes<DependencyUnionExpectedAttribute>(inherit: false))
            {
                if (IsRegistered(rule.IfPresentDependencyClassName) && !IsRegistered(rule.ThenRequiredDependencyClassName))
                {
                    ReportMissingDependency(type.Name, rule);
                }
            }
        }

        bool IsRegistered(string className) => registered.Any(type => type.Name.Equals(className, StringComparison.OrdinalIgnoreCase));
    }

    private static void ReportMissingDependency(string declaringClass, DependencyUnionExpectedAttribute rule)
    {
        var advice = $"{rule.ThenRequiredDependencyClassName} if {rule.IfPresentDependencyClassName} is registered. "
            + $"Please either register the package {rule.ThenRequiredPackageName} containing {rule.ThenRequiredDependencyClassName} "
            + $"or remove the package {rule.IfPresentPackageName} containing {rule.IfPresentDependencyClassName}";
        Log<DependencyUnionExpectedAttribute>.Warn($"The class {declaringClass} suggests {advice} to remove this warning.");
        if (rule.IsRequired)
        {
            throw new InvalidOperationException($"The class {declaringClass} requires {advice}");
        }
    }

    /// <summary>
    /// Declares that one <see cref="Dependency"/> class requires another, which must then be registered as well. The classes are specified
    /// by their full names.
    /// </summary>
    [AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = false)]
    public sealed class DependencyUnionExpectedAttribute : Attribute
    {
        public DependencyUnionExpectedAttribute(
            string ifPresentDependencyClassFullName, string thenRequiredDependencyClassFullName, bool required)
        {
            (IfPresentPackageName, IfPresentDependencyClassName) = SplitFullName(ifPresentDependencyClassFullName);
            (ThenRequiredPackageName, ThenRequiredDependencyClassName) = SplitFullName(thenRequiredDependencyClassFullName);
            IsRequired = required;
        }

        public string IfPresentDependencyClassName { get; }

        public string IfPresentPackageName { get; }

        public string ThenRequiredDependencyClassName { get; }

        public string ThenRequiredPackageName { get; }

        /// <summary>Whether a missing registration makes the build fail instead of just logging a warning.</summary>
        public bool IsRequired { get; }

        private static (string Package, string Class) SplitFullName(string fullName)
        {
            var lastDot = fullName.LastIndexOf('.');
            return (fullName[..lastDot], fullName[(lastDot + 1)..]);
        }
    }
}
