using System.Reflection;
using Quenza.Core.QLogger;

namespace Quenza.Core;

public sealed partial class Qdk
{
    public sealed partial class Builder
    {
        /// <summary>Provides types to <see cref="RegisterAll"/>, which registers the <see cref="Dependency"/> classes among them.</summary>
        public interface ITypeLocator
        {
            IEnumerable<Type> GetTypes();
        }

        /// <summary>Finds all public types in the loaded assemblies.</summary>
        public class DefaultTypeLocator : ITypeLocator
        {
            public IEnumerable<Type> GetTypes() =>
                AppDomain.CurrentDomain.GetAssemblies().Where(static assembly => !assembly.IsDynamic).SelectMany(GetExportedTypes);

            private static Type[] GetExportedTypes(Assembly assembly)
            {
                try
                {
                    return assembly.GetExportedTypes();
                }
                catch (Exception e) when (e is TypeLoadException or ReflectionTypeLoadException or IOException or BadImageFormatException)
                {
                    Log<Qdk>.Warn("Unable to get exported types from {0}", assembly.FullName);
                    return [];
                }
            }
        }
    }
}
