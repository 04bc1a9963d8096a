import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { type PageParams, asTexts } from './app/service/navigator/address';

/** A page as the navigator opens it: its parameters are in its inputs, as texts. */
export function createPage<T>(page: Type<T>, params: PageParams = {}): ComponentFixture<T> {
  const fixture = TestBed.createComponent(page);
  for (const [name, text] of Object.entries(asTexts(params))) {
    fixture.componentRef.setInput(name, text);
  }
  return fixture;
}
