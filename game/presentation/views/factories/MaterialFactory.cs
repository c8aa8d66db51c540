/*
 * Maps names to two of the engine's shared materials.
 */
using Nexo;

namespace Vrelworks.Orchado;

public sealed record MaterialData(string id, Material material) : IVisualData;

/// <summary>Provides the materials of sprites by name.</summary>
public sealed class MaterialFactory : VisualFactory<MaterialFactory>
{
    /// <summary>
    /// The default material must stay first, because GetMaterial returns the first entry for an
    /// unknown name.
    /// </summary>
    public MaterialData[] materials { get; } = [new("default", Material.Default), new("greyscale", Material.Greyscale)];

    public Material GetMaterial(string id) => materials.GetOrFirst(id).material;
}
